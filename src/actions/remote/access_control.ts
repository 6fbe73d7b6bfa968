import {type ActionResult, remoteAction} from '@/actions/frame';

/** For each user attribute that the channel's access rules ask for, the accepted values. */
export function fetchChannelAccessControlAttributes(
  serverUrl: string,
  channelId: string,
): Promise<ActionResult<{attributes: Record<string, unknown>}>> {
  return remoteAction('fetchChannelAccessControlAttributes', serverUrl, async ({client}) => ({
    attributes: (await client.getChannelAccessControlAttributes(channelId)) ?? {},
  }));
}
