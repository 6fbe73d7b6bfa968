export type RoleWithPermissions = {permissions: readonly string[]};

export function hasPermission(roles: readonly RoleWithPermissions[], permission: string): boolean {
  return roles.some((role) => role.permissions.includes(permission));
}
