import {type ActionResult, type FetchOptions, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {General} from '@/constants/general';
import type {ChannelModel} from '@/database/models/channel';
import type {UserModel} from '@/database/models/user';
import {queryChannelsById} from '@/database/queries/channel';
import {getCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import type {RawChannel} from '@/types/channel';
import type {RawUser} from '@/types/user';
import {getDirectChannelName} from '@/utils/channel';
import {displayGroupMessageName, displayUsername} from '@/utils/user';

import {fetchProfilesInGroupChannels, fetchProfilesPerChannels} from './channel_profiles';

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
      const [me, namelessIds] = await Promise.all([getCurrentUser(database), findNameless(database, channels)]);
      const groups = channels.filter(({type}) => type !== General.DM_CHANNEL);
      const answers = await Promise.all([
        namelessIds.length > 0 ? fetchProfilesPerChannels(serverUrl, namelessIds, me?.id, groupLabel) : {data: []},
        groups.length > 0 ? fetchProfilesInGroupChannels(serverUrl, groups, groupLabel) : {data: []},
      ]);
      const entries = answers.flatMap((answer) => ('error' in answer ? [] : answer.data));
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

/** The same for stored conversations. */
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
