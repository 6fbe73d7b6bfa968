/*
 * Stores channels and what hangs on them: their information, the user's own read state and
 * settings, and the memberships. Four handlers describe their table to `handleRecords` and differ
 * in how a row is identified and when it is rewritten. The read state needs members and channels
 * together, so `handleMyChannel` collects both and leaves the counting to `prepareMyChannels`.
 * Transformers here either overwrite a field or, through `setGiven`, keep the stored value of one
 * that is missing.
 */
import {QX_TABLES} from '@/constants/database';
import type {ChannelModel} from '@/database/models/channel';
import type {ChannelInfoModel} from '@/database/models/channel_info';
import type {ChannelMembershipModel} from '@/database/models/channel_membership';
import type {MyChannelSettingsModel} from '@/database/models/my_channel_settings';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import type {Editable} from '@/database/records/model';
import type {RawChannel, RawChannelMembership} from '@/types/channel';

import type {HandlerArgs} from './base';
import {extractChannelDisplayName} from './channel_name';
import {received, setGiven} from './input';
import {buildChannelMembershipKey, buildMyChannelKey} from './keys';
import {prepareMyChannels} from './my_channel';
import {ServerDataOperatorBase} from './server_base';

const {CHANNEL, CHANNEL_INFO, CHANNEL_MEMBERSHIP, MY_CHANNEL_SETTINGS} = QX_TABLES.SERVER;

/** A field that is left out keeps its stored value. */
type ChannelInfo = {
  id: string;
  guest_count?: number;
  member_count?: number;
  pinned_post_count?: number;
  files_count?: number;
  header?: string;
  purpose?: string;
};

type Member = Pick<RawChannelMembership, 'channel_id' | 'user_id' | 'scheme_admin'>;
type MemberSettings = Pick<RawChannelMembership, 'channel_id' | 'notify_props'>;
/**
 * `channels` carries the totals that the members' read counts are held against. Without
 * `isCRTEnabled` the setting is read from the database.
 */
type MyChannelArgs = HandlerArgs<'myChannels', RawChannelMembership> & {
  channels?: readonly RawChannel[];
  isCRTEnabled?: boolean;
};

export class ChannelHandler extends ServerDataOperatorBase {
  handleChannel({channels, prepareRecordsOnly}: HandlerArgs<'channels', RawChannel>) {
    // Channels are compared by a few fields before a row is touched, while the handlers with
    // `skipUnchanged` leave that to the pipeline.
    return this.handleRecords('handleChannel', {channels}, prepareRecordsOnly, {
      tableName: CHANNEL,
      transformer: transformChannelRecord,
      shouldUpdate: shouldUpdateChannelRecord,
    });
  }

  handleChannelInfo({channelInfos, prepareRecordsOnly}: HandlerArgs<'channelInfos', ChannelInfo>) {
    return this.handleRecords('handleChannelInfo', {channelInfos}, prepareRecordsOnly, {
      tableName: CHANNEL_INFO,
      transformer: transformChannelInfoRecord,
      skipUnchanged: true,
    });
  }

  /** Works out what is unread from the members and their channels. Neither is changed. */
  async handleMyChannel({channels, myChannels, isCRTEnabled, prepareRecordsOnly}: MyChannelArgs) {
    const members = received('handleMyChannel', {myChannels});
    // Channels are not asked for when there are no members, so an empty call ends without looking
    // at them.
    const theirChannels = members.length > 0 ? received('handleMyChannel', {channels}) : [];
    // Covers both cases, no members and no channels, and returns before the setting is looked up.
    if (theirChannels.length === 0) {
      return [];
    }
    // `??` respects an explicit false; the database is asked just when the caller left the option
    // out.
    const countsRootsOnly = isCRTEnabled ?? (await getIsCRTEnabled(this.database));
    const changes = prepareMyChannels(this.database, members, theirChannels, countsRootsOnly);
    return this.finish('handleMyChannel', prepareRecordsOnly, changes);
  }

  handleMyChannelSettings({settings, prepareRecordsOnly}: HandlerArgs<'settings', MemberSettings>) {
    // The record is a membership and its type here has no id, so `rowId` builds one. The same
    // holds for the memberships below.
    return this.handleRecords('handleMyChannelSettings', {settings}, prepareRecordsOnly, {
      tableName: MY_CHANNEL_SETTINGS,
      rowId: buildMyChannelKey,
      transformer: transformMyChannelSettingsRecord,
      skipUnchanged: true,
    });
  }

  handleChannelMembership({channelMemberships, prepareRecordsOnly}: HandlerArgs<'channelMemberships', Member>) {
    return this.handleRecords('handleChannelMembership', {channelMemberships}, prepareRecordsOnly, {
      tableName: CHANNEL_MEMBERSHIP,
      rowId: buildChannelMembershipKey,
      transformer: transformChannelMembershipRecord,
      skipUnchanged: true,
    });
  }
}

/**
 * A channel named on this device is written even with an unchanged `update_at`. Archiving and
 * sharing are compared separately, so they get through without a newer time. `shared` may be
 * missing, and without `Boolean` an undefined value would differ from a stored false each time.
 */
function shouldUpdateChannelRecord(stored: ChannelModel, channel: RawChannel): boolean {
  return (
    Boolean(channel.fake) ||
    stored.updateAt !== channel.update_at ||
    stored.deleteAt !== channel.delete_at ||
    stored.shared !== Boolean(channel.shared)
  );
}

function transformChannelRecord(row: Editable<ChannelModel>, channel: RawChannel) {
  row.createAt = channel.create_at;
  row.creatorId = channel.creator_id;
  row.deleteAt = channel.delete_at;
  row.updateAt = channel.update_at;
  // The row is passed in while it still holds the stored name, which direct and group channels
  // fall back on. A direct channel that arrives with a blank name keeps the one it has.
  row.displayName = extractChannelDisplayName(channel, row);
  row.isGroupConstrained = Boolean(channel.group_constrained);
  row.name = channel.name;
  row.type = channel.type;
  row.teamId = channel.team_id;
  row.shared = Boolean(channel.shared);
  // A missing banner is stored as null, so a banner that was removed disappears from the row.
  row.bannerInfo = channel.banner_info ?? null;
  row.abacPolicyEnforced = Boolean(channel.policy_enforced);
  row.autotranslation = Boolean(channel.autotranslation);
}

function transformChannelInfoRecord(row: Editable<ChannelInfoModel>, info: ChannelInfo) {
  // An answer with a header and no `member_count` leaves a stored count of 7 in place.
  setGiven(row, {
    guestCount: info.guest_count,
    memberCount: info.member_count,
    pinnedPostCount: info.pinned_post_count,
    filesCount: info.files_count,
    header: info.header,
    purpose: info.purpose,
  });
}

function transformMyChannelSettingsRecord(row: Editable<MyChannelSettingsModel>, member: MemberSettings) {
  setGiven(row, {notifyProps: member.notify_props});
}

function transformChannelMembershipRecord(row: Editable<ChannelMembershipModel>, member: Member) {
  row.channelId = member.channel_id;
  row.userId = member.user_id;
  // The ids come with every member, but `scheme_admin` may be missing and must not reset what is
  // known.
  setGiven(row, {schemeAdmin: member.scheme_admin});
}
