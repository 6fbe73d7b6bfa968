import type {RemoteCluster} from '@/types/channel';

/** 'removed' is still shared on the server, and 'pending' not yet, until the changes are saved. */
export type Workspace = RemoteCluster & {status: 'pending' | 'removed' | 'saved' | 'saving'};

const CONNECTED_FOR_MS = 5 * 60_000;

export function workspaceName({display_name, name}: RemoteCluster): string {
  return display_name || name;
}

export function getConnectionStatus({status, site_url, last_ping_at}: Workspace, now: number) {
  if (status === 'pending' || status === 'saving') {
    return status;
  }
  if (!site_url || site_url.startsWith('pending_')) {
    return 'unconfirmed';
  }
  return last_ping_at && now - last_ping_at <= CONNECTED_FOR_MS ? 'connected' : 'offline';
}

/** Switching off marks all workspaces for removal, and switching on takes that back. Both drop unsaved additions. */
export function withSharing(workspaces: Workspace[], isOn: boolean): Workspace[] {
  return workspaces
    .filter(({status}) => status !== 'pending')
    .map((one) => ({...one, status: isOn ? 'saved' : 'removed'}));
}

export function withAdded(workspaces: Workspace[], remote: RemoteCluster): Workspace[] {
  const known = workspaces.find(({remote_id}) => remote_id === remote.remote_id);
  if (!known) {
    return [...workspaces, {...remote, status: 'pending'}];
  }
  return known.status === 'removed' ? withStatus(workspaces, remote, 'saved') : workspaces;
}

export function withRemoved(workspaces: Workspace[], workspace: Workspace): Workspace[] {
  return workspace.status === 'pending' ? without(workspaces, workspace) : withStatus(workspaces, workspace, 'removed');
}

export function withStatus(
  workspaces: Workspace[],
  {remote_id}: RemoteCluster,
  status: Workspace['status'],
): Workspace[] {
  return workspaces.map((one) => (one.remote_id === remote_id ? {...one, status} : one));
}

export function without(workspaces: Workspace[], {remote_id}: RemoteCluster): Workspace[] {
  return workspaces.filter((one) => one.remote_id !== remote_id);
}
