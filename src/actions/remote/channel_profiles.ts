import {type FetchOptions, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {prepareOthers} from '@/actions/local/user';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {General} from '@/constants/general';
import type {ServerDataOperator} from '@/database/operator/server';
import {orSynchronise} from '@/managers/websocket/resync';
import type {RawUser} from '@/types/user';
import {chunk} from '@/utils/lists';
import {fewAtOnce} from '@/utils/promises';
import type {QueryParameters} from '@/utils/query_string';

const MAX_CHANNELS_AT_ONCE = 250;

type ChannelProfiles = {channelId: string; users: RawUser[]};
type ChannelProfilesResult = ChannelProfiles | {channelId: string; error: unknown};

export async function fetchProfilesInChannel(
  serverUrl: string,
  channelId: string,
  {
    query,
    excludedUserId,
    fetchOnly,
    groupLabel,
  }: FetchOptions & {query?: QueryParameters; excludedUserId?: string} = {},
): Promise<ChannelProfilesResult> {
  const result = await remoteAction('fetchProfilesInChannel', serverUrl, async ({client, operator}) => {
    // Conversations are named after their members, and nothing but a synchronisation would ask for these again.
    const members = await orSynchronise(serverUrl, () => client.getProfilesInChannel(channelId, query, groupLabel));
    const users = members.filter(({id}) => id !== excludedUserId);
    if (!fetchOnly) {
      await storeMembers(operator, [{channelId, users}], 'fetchProfilesInChannel');
    }
    return {users};
  });
  return {channelId, ...result};
}

/** One request a channel. A channel that fails does not stop the others. */
export function fetchProfilesPerChannels(
  serverUrl: string,
  channelIds: readonly string[],
  excludedUserId?: string,
  groupLabel?: RequestGroupLabel,
) {
  const fetchOne = (id: string) => fetchProfilesInChannel(serverUrl, id, {excludedUserId, fetchOnly: true, groupLabel});
  return remoteAction('fetchProfilesPerChannels', serverUrl, async ({operator}) => {
    const data = await fewAtOnce(channelIds, MAX_CHANNELS_AT_ONCE, fetchOne);
    const fetched = data.filter((result) => 'users' in result);
    await storeMembers(operator, fetched, 'fetchProfilesPerChannels');
    return {data};
  });
}

export function fetchProfilesInGroupChannels(
  serverUrl: string,
  channelIds: readonly string[],
  groupLabel?: RequestGroupLabel,
) {
  return remoteAction(
    'fetchProfilesInGroupChannels',
    serverUrl,
    async ({client, operator}) => {
      const shares = chunk(channelIds, General.MAX_GROUP_CHANNELS_FOR_PROFILES);
      const answers = await orSynchronise(serverUrl, () =>
        Promise.all(shares.map((ids) => client.getProfilesInGroupChannels(ids, groupLabel))),
      );
      const data: ChannelProfiles[] = answers
        .flatMap((answer) => Object.entries(answer))
        .flatMap(([channelId, users]) => (users ? {channelId, users} : []));
      await storeMembers(operator, data, 'fetchProfilesInGroupChannels');
      return {data};
    },
    {logoutCheck: 'off'},
  );
}

async function storeMembers(operator: ServerDataOperator, channels: ChannelProfiles[], batchName: string) {
  const channelMemberships = channels.flatMap(({channelId, users}) =>
    users.map(({id}) => ({channel_id: channelId, user_id: id})),
  );
  if (channelMemberships.length === 0) {
    return;
  }
  const members = channels.flatMap(({users}) => users);
  const changes = [
    operator.handleChannelMembership({channelMemberships, prepareRecordsOnly: true}),
    prepareOthers(operator, members),
  ];
  await storeChanges(operator, changes, batchName);
}
