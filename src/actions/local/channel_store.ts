import {type ActionResult, localAction, modelsOf} from '@/actions/frame';
import {General} from '@/constants/general';
import type {PrepareOption} from '@/database/operator/base';
import type {ServerDataOperator} from '@/database/operator/server';
import {queryAllChannels, queryAllChannelsInfo} from '@/database/queries/channel';
import {makeChannelsMap} from '@/database/queries/channel_list';
import {getCommonSystemValues} from '@/database/queries/system';
import {getMyTeamById} from '@/database/queries/team';
import {has, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';
import type {RawChannel, RawChannelMembership} from '@/types/channel';

import {type Models, storeOrPrepare} from './batch';
import {addChannelToDefaultCategory} from './category';
import {prepareCommonSystemValues} from './system';

type Counts = {guestCount: number; memberCount: number; pinnedPostCount: number; filesCount: number};

/** Prepared rows, each list as a promise: hand them to `collectModels`. */
type PendingModels = Array<Promise<Model[]>>;

export function storeMyChannelsForTeam(
  serverUrl: string,
  channels: RawChannel[],
  memberships: RawChannelMembership[],
  {prepareRecordsOnly}: PrepareOption,
): Promise<ActionResult<Models>> {
  return localAction('storeMyChannelsForTeam', serverUrl, async ({operator}) => {
    const changes = await prepareMyChannelsForTeam(operator, channels, memberships);
    return storeOrPrepare(operator, changes, 'storeMyChannelsForTeam', {prepareRecordsOnly});
  });
}

/** The changes that bring a channel which the user has just joined or made into the channel list. */
export async function prepareNewChannel(
  serverUrl: string,
  operator: ServerDataOperator,
  channel: RawChannel,
  memberships: RawChannelMembership[],
): Promise<PendingModels> {
  return [
    ...(await prepareMyChannelsForTeam(operator, [channel], memberships)),
    addChannelToDefaultCategory(serverUrl, channel, {prepareRecordsOnly: true}).then(modelsOf),
  ];
}

/** The membership of a channel that was just made, until the server tells the real one. */
export function newMembership(channel: RawChannel, userId: string): RawChannelMembership {
  return {
    channel_id: channel.id,
    user_id: userId,
    roles: General.CHANNEL_USER_ROLE,
    last_viewed_at: 0,
    last_update_at: channel.create_at,
    msg_count: 0,
    msg_count_root: 0,
    mention_count: 0,
    mention_count_root: 0,
    notify_props: {desktop: 'default', mark_unread: 'all'},
  };
}

/** A membership whose channel is not among `channels` is stored without a row in the channel list. */
export async function prepareAllMyChannels(
  operator: ServerDataOperator,
  channels: RawChannel[],
  members: RawChannelMembership[],
  isCRTEnabled?: boolean,
): Promise<PendingModels> {
  const channelIds = new Set(channels.map(({id}) => id));
  const mine = members.filter((member) => channelIds.has(member.channel_id));
  const channelInfos = await buildChannelInfos(operator.database, channels);
  return prepareChannels(operator, {channels, channelInfos, channelMemberships: members, mine, isCRTEnabled});
}

export async function prepareMyChannelsForTeam(
  operator: ServerDataOperator,
  channels: RawChannel[],
  members: RawChannelMembership[],
): Promise<PendingModels> {
  const channelInfos = await buildChannelInfos(operator.database, channels);
  return prepareChannels(operator, {channels, channelInfos, channelMemberships: members});
}

/** For channels that only became known through posts. Their unread counts are not known. */
export function prepareMissingChannelsForAllTeams(
  operator: ServerDataOperator,
  channels: RawChannel[],
  members: RawChannelMembership[],
  isCRTEnabled?: boolean,
): PendingModels {
  const channelInfos = channels.map((channel) => channelInfoOf(channel));
  return prepareChannels(operator, {channels, channelInfos, channelMemberships: members, isCRTEnabled});
}

/** When the open channel has moved to another of the user's teams, makes that team the current one. */
export async function prepareTeamOfOpenChannel(
  operator: ServerDataOperator,
  channels: readonly RawChannel[],
): Promise<Model[]> {
  const {currentTeamId, currentChannelId} = await getCommonSystemValues(operator.database);
  const teamId = channels.find(({id}) => id === currentChannelId)?.team_id;
  const hasMoved = teamId && teamId !== currentTeamId && (await getMyTeamById(operator.database, teamId));
  return hasMoved ? prepareCommonSystemValues(operator, {currentTeamId: teamId}) : [];
}

/** Header and purpose as the server sent them, with the counts that are stored. */
async function buildChannelInfos(database: Database, channels: RawChannel[]) {
  const stored = queryAllChannelsInfo(database).where(
    {id: oneOf(channels.map(({id}) => id))},
    has(queryAllChannels(database)),
  );
  const counts = makeChannelsMap(await stored.fetch());
  return channels.map((channel) => channelInfoOf(channel, counts.get(channel.id)));
}

type ReceivedChannels = {
  channels: RawChannel[];
  channelInfos: Array<ReturnType<typeof channelInfoOf>>;
  channelMemberships: RawChannelMembership[];
  /** The memberships that get a row in the channel list. If not given, all do. */
  mine?: RawChannelMembership[];
  isCRTEnabled?: boolean;
};

function prepareChannels(
  operator: ServerDataOperator,
  {channels, channelInfos, channelMemberships, mine = channelMemberships, isCRTEnabled}: ReceivedChannels,
): PendingModels {
  const prepareRecordsOnly = true;
  return [
    operator.handleChannel({channels, prepareRecordsOnly}),
    prepareTeamOfOpenChannel(operator, channels),
    operator.handleChannelInfo({channelInfos, prepareRecordsOnly}),
    operator.handleChannelMembership({channelMemberships, prepareRecordsOnly}),
    operator.handleMyChannel({channels, myChannels: mine, isCRTEnabled, prepareRecordsOnly}),
    operator.handleMyChannelSettings({settings: mine, prepareRecordsOnly}),
  ];
}

function channelInfoOf({id, header, purpose}: RawChannel, counts?: Counts) {
  return {
    id,
    header,
    purpose,
    guest_count: counts?.guestCount ?? 0,
    member_count: counts?.memberCount ?? 0,
    pinned_post_count: counts?.pinnedPostCount ?? 0,
    files_count: counts?.filesCount ?? 0,
  };
}
