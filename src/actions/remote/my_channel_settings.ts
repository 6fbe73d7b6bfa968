// The current user's own settings for a channel.
import {createChangeable} from '@/actions/changeable';
import {type ActionResult, localAction, orThrow, remoteAction} from '@/actions/frame';
import {deletePostsForChannel} from '@/actions/local/channel_change';
import {requestBadgeRefresh} from '@/actions/remote/push_badge';
import {getMyChannel, isMuted, queryMyChannelSettingsByIds} from '@/database/queries/channel';
import {getCurrentUserId} from '@/database/queries/system';
import {showMuteChannelSnackbar} from '@/managers/snack_bar';
import type {ChannelNotifyProps} from '@/types/channel';
import {startDetached} from '@/utils/detached';
import {CHANNEL_PUSH_BADGE_PROPS, pushBadgePropsChanged} from '@/utils/push_badge';

/** The settings that are being saved, by channel id: only those that the user has changed. */
export const channelNotifyProps = createChangeable<ChannelNotifyProps>();

/** Settings that are not given stay as they are on the server. */
export function updateChannelNotifyProps(
  serverUrl: string,
  channelId: string,
  changes: ChannelNotifyProps,
): Promise<ActionResult> {
  const props = {...channelNotifyProps.latest(serverUrl, channelId, {}), ...changes};
  return channelNotifyProps.change(serverUrl, channelId, props, () =>
    remoteAction('updateChannelNotifyProps', serverUrl, async ({client, database}) => {
      const settings = await queryMyChannelSettingsByIds(database, [channelId]).fetchFirst();
      const before = settings?.notifyProps;
      await client.updateChannelNotifyProps({
        ...props,
        channel_id: channelId,
        user_id: await getCurrentUserId(database),
      });
      await settings?.update((row) => {
        row.notifyProps = {...row.notifyProps, ...props};
      });
      if (pushBadgePropsChanged(CHANNEL_PUSH_BADGE_PROPS, before, props)) {
        startDetached(requestBadgeRefresh(serverUrl), 'Refreshing the badge');
      }
      return {};
    }),
  );
}

export function toggleMuteChannel(
  serverUrl: string,
  channelId: string,
  {showSnackBar = false} = {},
): Promise<ActionResult> {
  return localAction('toggleMuteChannel', serverUrl, async ({database}) => {
    const settings = await queryMyChannelSettingsByIds(database, [channelId]).fetchFirst();
    const mutes = !isMuted({...settings?.notifyProps, ...channelNotifyProps.latest(serverUrl, channelId, {})});
    const result = await updateChannelNotifyProps(serverUrl, channelId, {mark_unread: mutes ? 'mention' : 'all'});
    if (!('error' in result) && showSnackBar) {
      showMuteChannelSnackbar(mutes, () => toggleMuteChannel(serverUrl, channelId));
    }
    return result;
  });
}

export const myAutotranslations = createChangeable<boolean>();

/** Deletes the stored posts after a change, so that they are fetched as the user now wants them. */
export function setMyChannelAutotranslation(serverUrl: string, channelId: string, enabled: boolean) {
  return myAutotranslations.change(serverUrl, channelId, enabled, () =>
    remoteAction('setMyChannelAutotranslation', serverUrl, async ({client, database, operator}) => {
      await client.setMyChannelAutotranslation(channelId, enabled);
      const member = await getMyChannel(database, channelId);
      if (member?.autotranslationDisabled === enabled) {
        member.prepareUpdate((row) => {
          row.autotranslationDisabled = !enabled;
        });
        await operator.batchRecords([member], 'setMyChannelAutotranslation');
        orThrow(await deletePostsForChannel(serverUrl, channelId, {prepareRecordsOnly: false}));
      }
      return {};
    }),
  );
}
