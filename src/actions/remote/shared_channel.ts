// Sharing channels with connected workspaces. Nothing of it is stored.
import {type ActionResult, remoteAction} from '@/actions/frame';
import type {RemoteCluster} from '@/types/channel';

/** The workspaces with which a channel can be shared. */
export function fetchRemoteClusters(serverUrl: string): Promise<ActionResult<{remoteClusters: RemoteCluster[]}>> {
  return remoteAction('fetchRemoteClusters', serverUrl, async ({client}) => ({
    remoteClusters: await client.getRemoteClusters({excludePlugins: true, onlyConfirmed: true}),
  }));
}

export function fetchChannelSharedRemotes(
  serverUrl: string,
  channelId: string,
): Promise<ActionResult<{remotes: RemoteCluster[]}>> {
  return remoteAction('fetchChannelSharedRemotes', serverUrl, async ({client}) => ({
    remotes: await client.getChannelSharedRemotes(channelId),
  }));
}

export function shareChannelWithRemote(serverUrl: string, channelId: string, remoteId: string): Promise<ActionResult> {
  return remoteAction('shareChannelWithRemote', serverUrl, async ({client}) => {
    await client.shareChannelWithRemote(channelId, remoteId);
    return {};
  });
}

export function unshareChannelFromRemote(
  serverUrl: string,
  channelId: string,
  remoteId: string,
): Promise<ActionResult> {
  return remoteAction('unshareChannelFromRemote', serverUrl, async ({client}) => {
    await client.unshareChannelFromRemote(channelId, remoteId);
    return {};
  });
}
