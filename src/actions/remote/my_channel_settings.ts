// The current user's own settings for a channel.
import {type ActionResult, localAction, orThrow, remoteAction} from '@/actions/frame';
import {deletePostsForChannel} from '@/actions/local/channel_change';
import {getMyChannel, isMuted, queryMyChannelSettingsByIds} from '@/database/queries/channel';
import {getCurrentUserId} from '@/database/queries/system';
import {requestBadgeRefresh} from '@/managers/push_badge';
import {showMuteChannelSnackbar} from '@/managers/snack_bar';
import type {ChannelNotifyProps} from '@/types/channel';
import {startDetached} from '@/utils/detached';
import {CHANNEL_PUSH_BADGE_PROPS, pushBadgePropsChanged} from '@/utils/push_badge';

type NotifyProps = Promise<ActionResult<{notifyProps: ChannelNotifyProps}>>;

/** Stores nothing: the server answers with an event about the membership. */
export function updateChannelNotifyProps(serverUrl: string, channelId: string, props: ChannelNotifyProps): NotifyProps {
  return remoteAction('updateChannelNotifyProps', serverUrl, async ({client, database}) => {
    const notifyProps = {...props, channel_id: channelId, user_id: await getCurrentUserId(database)};
    const before = (await queryMyChannelSettingsByIds(database, [channelId]).fetchFirst())?.notifyProps;
    await client.updateChannelNotifyProps(notifyProps);
    if (pushBadgePropsChanged(CHANNEL_PUSH_BADGE_PROPS, before, props)) {
      startDetached(requestBadgeRefresh(serverUrl), 'Refreshing the badge');
    }
    return {notifyProps};
  });
}

export function toggleMuteChannel(serverUrl: string, channelId: string, {showSnackBar = false} = {}): NotifyProps {
  return localAction('toggleMuteChannel', serverUrl, async ({database}) => {
    const settings = await queryMyChannelSettingsByIds(database, [channelId]).fetchFirst();
    if (!settings) {
      throw new Error('The channel has no stored settings');
    }
    const mutes = !isMuted(settings.notifyProps);
    const notifyProps: ChannelNotifyProps = {...settings.notifyProps, mark_unread: mutes ? 'mention' : 'all'};
    const result = await updateChannelNotifyProps(serverUrl, channelId, notifyProps);
    if ('error' in result) {
      return result;
    }
    await settings.update((row) => {
      row.notifyProps = notifyProps;
    });
    if (showSnackBar) {
      showMuteChannelSnackbar(mutes, () => toggleMuteChannel(serverUrl, channelId));
    }
    return {notifyProps};
  });
}

/** Deletes the stored posts after a change, so that they are fetched as the user now wants them. */
export function setMyChannelAutotranslation(
  serverUrl: string,
  channelId: string,
  enabled: boolean,
): Promise<ActionResult<{data: true}>> {
  return remoteAction('setMyChannelAutotranslation', serverUrl, async ({client, database, operator}) => {
    await client.setMyChannelAutotranslation(channelId, enabled);
    const member = await getMyChannel(database, channelId);
    if (member?.autotranslationDisabled === enabled) {
      member.prepareUpdate((row) => {
        row.autotranslationDisabled = !enabled;
      });
      await operator.batchRecords([member], 'setMyChannelAutotranslation');
      orThrow(await deletePostsForChannel(serverUrl, channelId, {prepareRecordsOnly: false}));
    }
    return {data: true};
  });
}
