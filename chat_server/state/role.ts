/*
 * Defines which permissions each role grants and which roles a membership carries. The lists build
 * on each other by spreading, and memberRoles puts together role names that have to match the keys
 * of the table. A role is thus looked up by name, and its permissions come from the map that
 * defaultRoles makes.
 */
import type {RawRole} from '@/types/role';

const CHANNEL_GUEST = [
  'add_reaction',
  'create_post',
  'delete_post',
  'edit_post',
  'read_channel',
  'remove_reaction',
  'upload_file',
  'use_channel_mentions',
  'use_slash_commands',
] as const;

/**
 * Members can do whatever guests can, so a permission added for guests reaches them as well.
 */
const CHANNEL_USER = [
  ...CHANNEL_GUEST,
  'add_bookmark_private_channel',
  'add_bookmark_public_channel',
  'delete_bookmark_private_channel',
  'delete_bookmark_public_channel',
  'delete_private_channel',
  'delete_public_channel',
  'edit_bookmark_private_channel',
  'edit_bookmark_public_channel',
  'manage_private_channel_members',
  'manage_private_channel_properties',
  'manage_public_channel_members',
  'manage_public_channel_properties',
  'use_group_mentions',
] as const;

/**
 * Holds only what admins can do beyond members, because memberRoles gives an admin both roles.
 */
const CHANNEL_ADMIN = [
  'convert_public_channel_to_private',
  'manage_channel_roles',
  'manage_private_channel_auto_translation',
  'manage_public_channel_auto_translation',
] as const;

const TEAM_GUEST = ['view_team'] as const;

const TEAM_USER = [
  ...TEAM_GUEST,
  'add_user_to_team',
  'create_private_channel',
  'create_public_channel',
  'invite_user',
  'join_public_channels',
  'list_team_channels',
  'read_public_channel',
] as const;

/**
 * Includes the channel admin's permissions, so a team admin has them without being an admin of the
 * channel.
 */
const TEAM_ADMIN = [
  ...CHANNEL_ADMIN,
  'delete_others_posts',
  'invite_guest',
  'manage_slash_commands',
  'manage_team',
  'manage_team_roles',
  'remove_user_from_team',
] as const;

const SYSTEM_GUEST = ['create_direct_channel', 'create_group_channel'] as const;

const SYSTEM_USER = [
  ...SYSTEM_GUEST,
  'create_emojis',
  'create_team',
  'join_public_teams',
  'list_public_teams',
  'view_members',
] as const;

/**
 * The channel admin's permissions arrive through TEAM_ADMIN. The Permission type is derived from
 * this list, so a permission that is in none of its parts would not belong to the type.
 */
const SYSTEM_ADMIN = [
  ...CHANNEL_USER,
  ...TEAM_USER,
  ...TEAM_ADMIN,
  ...SYSTEM_USER,
  'edit_other_users',
  'edit_others_posts',
  'join_private_teams',
  'list_private_teams',
  'manage_shared_channels',
  'manage_system',
  'remove_others_reactions',
] as const;

export type Permission = (typeof SYSTEM_ADMIN)[number];

const PERMISSIONS_BY_ROLE = {
  channel_admin: CHANNEL_ADMIN,
  channel_guest: CHANNEL_GUEST,
  channel_user: CHANNEL_USER,
  system_admin: SYSTEM_ADMIN,
  system_guest: SYSTEM_GUEST,
  system_user: SYSTEM_USER,
  team_admin: TEAM_ADMIN,
  team_guest: TEAM_GUEST,
  team_user: TEAM_USER,
};

/** By name. */
export function defaultRoles(): Map<string, RawRole> {
  // The permissions are copied for each call, so changing a role in one map leaves the constants
  // and other maps alone.
  return new Map(
    Object.entries(PERMISSIONS_BY_ROLE).map(([name, permissions]) => [
      name,
      {id: `role_${name}`, name, permissions: [...permissions]},
    ]),
  );
}

/** The role fields of a membership in a team or channel. */
export function memberRoles(scope: 'team' | 'channel', {isGuest = false, isAdmin = false}) {
  // A channel admin gets 'channel_user channel_admin'. Being a guest wins: with both flags set,
  // the result is 'channel_guest' and scheme_admin is false.
  const roles = isGuest ? `${scope}_guest` : `${scope}_user${isAdmin ? ` ${scope}_admin` : ''}`;
  return {roles, scheme_guest: isGuest, scheme_user: !isGuest, scheme_admin: isAdmin && !isGuest};
}
