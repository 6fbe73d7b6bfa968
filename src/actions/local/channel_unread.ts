import {type ActionResult, localAction} from '@/actions/frame';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import type {MyChannelModel} from '@/database/models/my_channel';
import {notifications} from '@/platform/notifications';

import type {Models} from './batch';
import {changeMyChannel, type Member} from './my_channel_change';

/** With `onlyCounts` the line of new messages stays where it is. */
export function markChannelAsViewed(
  serverUrl: string,
  channelId: string,
  onlyCounts = false,
  prepareRecordsOnly = false,
): Promise<ActionResult<Member>> {
  return changeMyChannel('markChannelAsViewed', serverUrl, channelId, prepareRecordsOnly, (member) => ({
    member: prepareViewed(serverUrl, member, onlyCounts),
  }));
}

/** What was posted at `unreadFrom` or later counts as unread. */
export function markChannelAsUnread(
  serverUrl: string,
  channelId: string,
  messageCount: number,
  mentionsCount: number,
  unreadFrom: number,
  prepareRecordsOnly = false,
): Promise<ActionResult<Member>> {
  return changeMyChannel('markChannelAsUnread', serverUrl, channelId, prepareRecordsOnly, (member) => ({
    member: member.prepareUpdate((row) => {
      row.viewedAt = unreadFrom - 1;
      row.lastViewedAt = unreadFrom - 1;
      row.messageCount = messageCount;
      row.mentionsCount = mentionsCount;
      row.manuallyUnread = true;
      row.isUnread = true;
    }),
  }));
}

export function resetMessageCount(serverUrl: string, channelId: string): Promise<ActionResult<Member>> {
  return changeMyChannel('resetMessageCount', serverUrl, channelId, false, (member) => ({
    member: member.prepareUpdate((row) => {
      row.messageCount = 0;
    }),
  }));
}

export function showUnreadChannelsOnly(serverUrl: string, onlyUnreads: boolean): Promise<ActionResult<Models>> {
  return localAction('showUnreadChannelsOnly', serverUrl, async ({operator}) => {
    const systems = [{id: SYSTEM_IDENTIFIERS.ONLY_UNREADS, value: onlyUnreads}];
    return {models: await operator.handleSystem({systems, prepareRecordsOnly: false})};
  });
}

export function prepareViewed(serverUrl: string, member: MyChannelModel, onlyCounts: boolean): MyChannelModel {
  notifications.removeDelivered({serverUrl, channelId: member.id});
  return member.prepareUpdate((row) => {
    row.isUnread = false;
    row.mentionsCount = 0;
    row.manuallyUnread = false;
    if (!onlyCounts) {
      row.viewedAt = row.lastViewedAt;
      row.lastViewedAt = Date.now();
    }
  });
}
