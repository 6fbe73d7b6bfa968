import {type ActionResult, type FetchOptions, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {General} from '@/constants/general';
import type {ChannelModel} from '@/database/models/channel';
import type {UserModel} from '@/database/models/user';
import {getMembersCountByChannelsId, queryChannelsById} from '@/database/queries/channel';
import {makeChannelsMap} from '@/database/queries/channel_list';
import {getCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import type {RawChannel} from '@/types/channel';
import type {RawUser} from '@/types/user';
import {getDirectChannelName} from '@/utils/channel';
import {perServer} from '@/utils/per_server';
import {displayGroupMessageName, displayUsername} from '@/utils/user';

import {fetchProfilesInGroupChannels, fetchProfilesPerChannels} from './channel_profiles';

/** Conversations whose members the server has sent. It may have left some members out, and would do so again. */
const answered = perServer(() => new Set<string>());

type NamedChannels = {directChannels: RawChannel[]; users: RawUser[]};

/**
 * Fills in the names of direct and group conversations in the given records, and gives those that it has named. Members
 * who had to be fetched for this are stored even with `fetchOnly`.
 */
export function fetchMissingDirectChannelsInfo(
  serverUrl: string,
  channels: readonly RawChannel[],
  {fetchOnly, groupLabel}: FetchOptions = {},
): Promise<ActionResult<NamedChannels>> {
  return remoteAction(
    'fetchMissingDirectChannelsInfo',
    serverUrl,
    async ({database, operator}) => {
      const [me, namelessIds, incompleteIds] = await Promise.all([
        getCurrentUser(database),
        findNameless(database, channels),
        findIncompleteGroups(serverUrl, database, channels),
      ]);
      const answers = await Promise.all([
        namelessIds.length > 0 ? fetchProfilesPerChannels(serverUrl, namelessIds, me?.id, groupLabel) : {data: []},
        incompleteIds.length > 0 ? fetchProfilesInGroupChannels(serverUrl, incompleteIds, groupLabel) : {data: []},
      ]);
      const entries = answers.flatMap((answer) => ('error' in answer ? [] : answer.data));
      entries.forEach(({channelId}) => answered.get(serverUrl).add(channelId));
      const members = new Map(entries.map((entry) => [entry.channelId, 'error' in entry ? [] : entry.users]));

      const directChannels = channels.flatMap((channel) => {
        const name = nameOfConversation(channel, members.get(channel.id) ?? [], me);
        return name ? [Object.assign(channel, {display_name: name, fake: true})] : [];
      });
      if (!fetchOnly && directChannels.length > 0) {
        const changes = operator.handleChannel({channels: directChannels, prepareRecordsOnly: true});
        await storeChanges(operator, [changes], 'fetchMissingDirectChannelsInfo');
      }
      return {directChannels, users: [...members.values()].flat()};
    },
    {logoutCheck: 'off'},
  );
}

/** Like `fetchMissingDirectChannelsInfo`, for stored conversations. */
export function fetchDirectChannelsInfo(serverUrl: string, channels: readonly ChannelModel[]) {
  const records = channels.map((channel) => channel.toApi());
  return fetchMissingDirectChannelsInfo(serverUrl, records);
}

/** The direct conversations that have a name neither in their record nor in the database. */
async function findNameless(database: Database, channels: readonly RawChannel[]): Promise<string[]> {
  const ids = channels.filter(({type, display_name}) => type === General.DM_CHANNEL && !display_name).map(({id}) => id);
  const stored = await queryChannelsById(database, ids).fetch();
  const namedIds = new Set(stored.filter(({displayName}) => displayName).map(({id}) => id));
  return ids.filter((id) => !namedIds.has(id));
}

/** The group conversations that lack members or their name. */
async function findIncompleteGroups(serverUrl: string, database: Database, channels: readonly RawChannel[]) {
  const groups = channels.filter(({type}) => type !== General.DM_CHANNEL);
  const ids = groups.map(({id}) => id);
  const counts = await getMembersCountByChannelsId(database, ids);
  const stored = makeChannelsMap(await queryChannelsById(database, ids).fetch());
  // Some members may be stored already, for example because their profile was opened. The name that the server gives a
  // group conversation lists the usernames of all members, so it tells how many there must be.
  const hasAll = ({id, display_name}: RawChannel) =>
    (counts.get(id) ?? 0) >= Math.max(2, display_name.split(',').length) || answered.get(serverUrl).has(id);
  const isComplete = (channel: RawChannel) =>
    channel.fake || (hasAll(channel) && stored.get(channel.id)?.displayName !== channel.display_name);
  return groups.filter((channel) => !isComplete(channel)).map(({id}) => id);
}

/** The `members` may lack the current user. Without any known member the name is empty. */
export function nameOfConversation(
  channel: RawChannel,
  members: ReadonlyArray<RawUser | UserModel>,
  me?: UserModel,
): string {
  if (me && channel.name === getDirectChannelName(me.id, me.id)) {
    return displayUsername(me);
  }
  return members.length > 1
    ? displayGroupMessageName(members, me?.locale, me?.id)
    : displayUsername(
        members.find(({id}) => id !== me?.id),
        me?.locale,
        {useFallback: false},
      );
}
