import {type ActionResult, remoteAction} from '@/actions/frame';

/** The values of user attributes that the channel's access rules ask for, by attribute. */
export function fetchChannelAccessControlAttributes(
  serverUrl: string,
  channelId: string,
): Promise<ActionResult<{attributes: Record<string, unknown>}>> {
  return remoteAction('fetchChannelAccessControlAttributes', serverUrl, async ({client}) => ({
    attributes: (await client.getChannelAccessControlAttributes(channelId)) ?? {},
  }));
}
