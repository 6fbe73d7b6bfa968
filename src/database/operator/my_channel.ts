import {QX_TABLES} from '@/constants/database';
import type {MyChannelModel} from '@/database/models/my_channel';
import type {Database} from '@/database/records/database';
import type {Editable} from '@/database/records/model';
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import {ensureNumber} from '@/utils/type_tests';

import {buildMyChannelKey} from './keys';
import {prepareRecords, type RecordRules} from './pipeline';

const {MY_CHANNEL} = QX_TABLES.SERVER;

/** `is_unread` and `last_post_at` are worked out here for every member whose channel is given. */
export type MyChannelMember = RawChannelMembership & {is_unread?: boolean; last_post_at?: number};

const MY_CHANNELS: RecordRules<typeof MY_CHANNEL, MyChannelMember> = {
  tableName: MY_CHANNEL,
  rowId: buildMyChannelKey,
  transformer: transformMyChannelRecord,
  shouldUpdate: shouldUpdateMyChannelRecord,
  skipUnchanged: true,
};

export function prepareMyChannels(
  database: Database,
  members: readonly MyChannelMember[],
  channels: readonly RawChannel[],
  countsRootsOnly: boolean,
) {
  const channelsById = new Map(channels.map((channel) => [channel.id, channel]));
  const counted = members.map((member) => {
    const channel = channelsById.get(member.channel_id);
    return channel ? withUnreads(member, channel, countsRootsOnly) : member;
  });
  return prepareRecords(database, MY_CHANNELS, counted);
}

/** The server counts the messages that a member has read; the row counts those that are left. */
function withUnreads(member: MyChannelMember, channel: RawChannel, countsRootsOnly: boolean): MyChannelMember {
  const total = countsRootsOnly ? channel.total_msg_count_root : channel.total_msg_count;
  const read = countsRootsOnly ? member.msg_count_root : member.msg_count;
  const unread = Math.max(0, ensureNumber(total) - ensureNumber(read));
  return {
    ...member,
    msg_count: unread,
    mention_count: ensureNumber(countsRootsOnly ? member.mention_count_root : member.mention_count),
    is_unread: unread > 0,
    last_post_at: (countsRootsOnly && channel.last_root_post_at) || channel.last_post_at,
  };
}

/** Different counts do not justify an update when the answer is older than the last post that was counted here. */
function shouldUpdateMyChannelRecord(stored: MyChannelModel, member: MyChannelMember): boolean {
  return (
    stored.lastPostAt < (member.last_post_at ?? 0) ||
    (stored.lastPostAt === member.last_post_at && hasOtherCounts(stored, member)) ||
    stored.isUnread !== member.is_unread ||
    stored.lastViewedAt < member.last_viewed_at ||
    stored.roles !== member.roles ||
    stored.autotranslationDisabled !== Boolean(member.autotranslation_disabled)
  );
}

/** In a read channel, the stored count tells how many messages have come since the user began to read. */
function hasOtherCounts(stored: MyChannelModel, {msg_count, mention_count}: MyChannelMember): boolean {
  return stored.mentionsCount !== mention_count || (stored.isUnread && stored.messageCount !== msg_count);
}

function transformMyChannelRecord(row: Editable<MyChannelModel>, member: MyChannelMember) {
  row.roles = member.roles;
  row.messageCount = member.msg_count;
  row.mentionsCount = member.mention_count;
  row.lastPostAt = member.last_post_at ?? 0;
  row.isUnread = Boolean(member.is_unread);
  row.lastViewedAt = member.last_viewed_at;
  row.autotranslationDisabled = Boolean(member.autotranslation_disabled);
}
