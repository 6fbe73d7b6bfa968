import {QX_TABLES} from '@/constants/database';
import type {MyChannelModel} from '@/database/models/my_channel';
import type {Database} from '@/database/records/database';
import type {Editable} from '@/database/records/model';
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import {ensureNumber} from '@/utils/type_tests';

import {buildMyChannelKey} from './keys';
import {prepareRecords, type RecordRules} from './pipeline';

const {MY_CHANNEL} = QX_TABLES.SERVER;

/** A membership with what is worked out here from its channel. `msg_count` counts what the user has read. */
type CountedMember = RawChannelMembership & {unread_count?: number; last_post_at?: number};

const MY_CHANNELS: RecordRules<typeof MY_CHANNEL, CountedMember> = {
  tableName: MY_CHANNEL,
  rowId: buildMyChannelKey,
  transformer: transformMyChannelRecord,
  shouldUpdate: shouldUpdateMyChannelRecord,
  skipUnchanged: true,
};

export function prepareMyChannels(
  database: Database,
  members: readonly RawChannelMembership[],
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

function withUnreads(member: RawChannelMembership, channel: RawChannel, countsRootsOnly: boolean): CountedMember {
  const total = countsRootsOnly ? channel.total_msg_count_root : channel.total_msg_count;
  const read = countsRootsOnly ? member.msg_count_root : member.msg_count;
  return {
    ...member,
    unread_count: Math.max(0, ensureNumber(total) - ensureNumber(read)),
    mention_count: ensureNumber(countsRootsOnly ? member.mention_count_root : member.mention_count),
    last_post_at: (countsRootsOnly && channel.last_root_post_at) || channel.last_post_at,
  };
}

/** Different counts do not justify an update when the answer is older than the last post that was counted here. */
function shouldUpdateMyChannelRecord(stored: MyChannelModel, member: CountedMember): boolean {
  return (
    stored.lastPostAt < (member.last_post_at ?? 0) ||
    (stored.lastPostAt === member.last_post_at && hasOtherCounts(stored, member)) ||
    stored.isUnread !== Boolean(member.unread_count) ||
    stored.lastViewedAt < member.last_viewed_at ||
    stored.roles !== member.roles ||
    stored.autotranslationDisabled !== Boolean(member.autotranslation_disabled)
  );
}

/** In a read channel, the stored count tells how many messages have come since the user began to read. */
function hasOtherCounts(stored: MyChannelModel, {unread_count, mention_count}: CountedMember): boolean {
  return stored.mentionsCount !== mention_count || (stored.isUnread && stored.messageCount !== unread_count);
}

function transformMyChannelRecord(row: Editable<MyChannelModel>, member: CountedMember) {
  row.roles = member.roles;
  row.messageCount = member.unread_count ?? 0;
  row.mentionsCount = member.mention_count;
  row.lastPostAt = member.last_post_at ?? 0;
  row.isUnread = row.messageCount > 0;
  row.lastViewedAt = member.last_viewed_at;
  row.autotranslationDisabled = Boolean(member.autotranslation_disabled);
}
