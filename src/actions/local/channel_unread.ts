import {type ActionResult} from '@/actions/frame';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import type {MyChannelModel} from '@/database/models/my_channel';
import type {PrepareOption} from '@/database/operator/base';
import {notifications} from '@/platform/notifications';
import {serverNow} from '@/utils/server_time';

import {changeMyChannel, type Member} from './my_channel_change';
import {setSystemValue} from './system';

/** Posts from the time `from` on count as unread. */
type Unread = {messageCount: number; mentionsCount: number; from: number};

type Viewed = {
  /** Leaves the line above the new messages where it is during this visit. */
  keepsLine?: boolean;
  /** Changes the counts only, so that the line stays where it is for the next visit, too. */
  onlyCounts?: boolean;
  /** Notifications that were sent after this time stay. */
  noticesUntil?: number;
};

export function markChannelAsViewed(
  serverUrl: string,
  channelId: string,
  {prepareRecordsOnly, ...viewed}: PrepareOption & Viewed,
): Promise<ActionResult<Member>> {
  return changeMyChannel('markChannelAsViewed', serverUrl, channelId, {prepareRecordsOnly}, (member) => ({
    member: prepareViewed(serverUrl, member, viewed),
  }));
}

export function markChannelAsUnread(
  serverUrl: string,
  channelId: string,
  unread: Unread,
): Promise<ActionResult<Member>> {
  return changeMyChannel('markChannelAsUnread', serverUrl, channelId, {prepareRecordsOnly: false}, (member) => ({
    member: prepareUnread(member, unread),
  }));
}

export function resetMessageCount(serverUrl: string, channelId: string): Promise<ActionResult<Member>> {
  return changeMyChannel('resetMessageCount', serverUrl, channelId, {prepareRecordsOnly: false}, (member) => ({
    member: member.prepareUpdate((row) => {
      row.messageCount = 0;
    }),
  }));
}

export function showUnreadChannelsOnly(serverUrl: string, onlyUnreads: boolean): Promise<ActionResult> {
  return setSystemValue(serverUrl, SYSTEM_IDENTIFIERS.ONLY_UNREADS, onlyUnreads, 'Failed showUnreadChannelsOnly');
}

export function prepareViewed(
  serverUrl: string,
  member: MyChannelModel,
  {onlyCounts = false, keepsLine = false, noticesUntil}: Viewed = {},
): MyChannelModel {
  notifications.removeDelivered({serverUrl, channelId: member.id, until: noticesUntil});
  return member.prepareUpdate((row) => {
    row.isUnread = false;
    row.mentionsCount = 0;
    row.manuallyUnread = false;
    if (!onlyCounts) {
      row.viewedAt = keepsLine ? row.viewedAt : row.lastViewedAt;
      row.lastViewedAt = Math.max(serverNow(serverUrl), row.lastPostAt);
    }
  });
}

export function prepareUnread(member: MyChannelModel, {messageCount, mentionsCount, from}: Unread): MyChannelModel {
  return member.prepareUpdate((row) => {
    row.viewedAt = from - 1;
    row.lastViewedAt = from - 1;
    row.messageCount = messageCount;
    row.mentionsCount = mentionsCount;
    row.manuallyUnread = true;
    row.isUnread = true;
  });
}
