import {type ActionResult, modelsOf, orThrow, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {addChannelToDefaultCategory, handleConvertedGMCategories} from '@/actions/local/category';
import {newMembership, prepareNewChannel} from '@/actions/local/channel_store';
import type {Client} from '@/client/rest';
import {General} from '@/constants/general';
import type {ServerDatabase} from '@/database/manager/open_databases';
import {getChannelById, getChannelByName, getMyChannel} from '@/database/queries/channel';
import {getCurrentUser, queryUsersById} from '@/database/queries/user';
import {openAnswer} from '@/managers/choice';
import type {RawChannel} from '@/types/channel';
import type {RawTeam} from '@/types/team';
import {generateChannelNameFromDisplayName, getDirectChannelName} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {unique} from '@/utils/lists';
import {logError} from '@/utils/log';
import {withMark} from '@/utils/promises';

import {fetchMyChannel} from './channel';
import {whileConverting} from './channel_change';
import {fetchMissingDirectChannelsInfo, nameOfConversation} from './channel_name';
import {switchToChannelById} from './channel_switch';
import {openChannelIfNeeded} from './preference';
import {fetchRolesIfNeeded} from './role';

type Server = ServerDatabase & {client: Client};
type Conversation = Promise<ActionResult<{data: RawChannel}>>;

/** Opens the direct conversation with a user, which is made if there is none yet. */
export function makeDirectChannel(
  serverUrl: string,
  userId: string,
  {displayName = '', shouldSwitch = true} = {},
): Promise<ActionResult> {
  const create = () => createDirectChannel(serverUrl, userId, displayName);
  return shouldSwitch ? openConversation(serverUrl, create) : create();
}

/**
 * Opens the group conversation with these users, which is made if there is none yet. `userIds` are the other members.
 */
export function makeGroupChannel(
  serverUrl: string,
  userIds: string[],
  {shouldSwitch = true} = {},
): Promise<ActionResult> {
  const create = () => createGroupChannel(serverUrl, userIds);
  return shouldSwitch ? openConversation(serverUrl, create) : create();
}

function openConversation(serverUrl: string, create: () => Conversation) {
  return openAnswer(create, ({data}) => switchToChannelById(serverUrl, data.id));
}

/** Does not open the conversation. Without a `displayName`, it is named after the other user. */
export function createDirectChannel(serverUrl: string, userId: string, displayName = ''): Conversation {
  const request = async ({client, database}: Server, myId: string) => {
    const stored = await getChannelByName(database, '', getDirectChannelName(myId, userId));
    return stored?.toApi() ?? client.createDirectChannel([userId, myId]);
  };
  return createConversation('createDirectChannel', serverUrl, [userId], request, displayName);
}

export function createGroupChannel(serverUrl: string, userIds: string[]): Conversation {
  return createConversation('createGroupChannel', serverUrl, userIds, ({client}, myId) =>
    client.createGroupChannel([myId, ...userIds]),
  );
}

/**
 * Has the server make a conversation, unless there is one. A new one can open after this one request: what else it
 * needs is stored, or follows.
 */
function createConversation(
  name: string,
  serverUrl: string,
  userIds: string[],
  request: (server: Server, myId: string) => Promise<RawChannel>,
  displayName = '',
): Conversation {
  const make = () =>
    remoteAction(
      name,
      serverUrl,
      async (server) => {
        const me = await getCurrentUser(server.database);
        if (!me) {
          return {error: 'Cannot get the current user'};
        }
        const channel = await request(server, me.id);
        if (!(await getMyChannel(server.database, channel.id))) {
          await (channel.total_msg_count > 0
            ? fetchConversation(serverUrl, channel)
            : storeNewConversation(serverUrl, server, channel, unique([me.id, ...userIds]), displayName));
        }
        startDetached(openChannelIfNeeded(serverUrl, channel.id), 'Showing a conversation');
        return {data: channel};
      },
      {hasNoEcho: true},
    );
  const creating = EphemeralStore.creatingDMorGMTeammates.of(serverUrl);
  return withMark(
    () => creating.set(userIds),
    () => creating.set([]),
    make,
  );
}

/** The teams into which a group conversation can move as a private channel. */
export function fetchGroupMessageMembersCommonTeams(
  serverUrl: string,
  channelId: string,
): Promise<ActionResult<{teams: RawTeam[]}>> {
  return remoteAction('fetchGroupMessageMembersCommonTeams', serverUrl, async ({client}) => ({
    teams: await client.getGroupMessageMembersCommonTeams(channelId),
  }));
}

export function convertGroupMessageToPrivateChannel(
  serverUrl: string,
  channelId: string,
  teamId: string,
  displayName: string,
): Promise<ActionResult<{updatedChannel: RawChannel}>> {
  return whileConverting(serverUrl, channelId, () =>
    remoteAction(
      'convertGroupMessageToPrivateChannel',
      serverUrl,
      async ({client, database, operator}) => {
        const name = generateChannelNameFromDisplayName(displayName);
        const updatedChannel = await client.convertGroupMessageToPrivateChannel(channelId, teamId, displayName, name);
        const channel = await getChannelById(database, channelId);
        if (channel) {
          const links = modelsOf(
            await handleConvertedGMCategories(serverUrl, channelId, teamId, {prepareRecordsOnly: true}),
          );
          channel.prepareUpdate((row) => {
            row.type = General.PRIVATE_CHANNEL;
            row.displayName = displayName;
            row.name = name;
            row.teamId = teamId;
          });
          await operator.batchRecords([channel, ...links], 'convertGroupMessageToPrivateChannel');
        }
        return {updatedChannel};
      },
      {log: logError, hasNoEcho: true},
    ),
  );
}

/** Fetches a conversation that others have begun, and that is not stored here. */
async function fetchConversation(serverUrl: string, channel: RawChannel) {
  orThrow(await fetchMyChannel(serverUrl, channel.id));
  await addChannelToDefaultCategory(serverUrl, channel, {prepareRecordsOnly: false});
  await fetchMissingDirectChannelsInfo(serverUrl, [channel]);
}

/** Stores all that is needed to open a new conversation before the server has sent any event about it. */
async function storeNewConversation(
  serverUrl: string,
  {database, operator}: ServerDatabase,
  channel: RawChannel,
  userIds: string[],
  displayName: string,
) {
  const members = await queryUsersById(database, userIds).fetch();
  if (displayName) {
    channel.display_name = displayName;
  } else if (members.length === userIds.length) {
    channel.display_name = nameOfConversation(channel, members, await getCurrentUser(database));
  } else {
    await fetchMissingDirectChannelsInfo(serverUrl, [channel], {fetchOnly: true});
  }
  const memberships = userIds.map((userId) => newMembership(channel, userId));
  await storeChanges(
    operator,
    await prepareNewChannel(serverUrl, operator, channel, memberships),
    'storeNewConversation',
  );
  startDetached(fetchRolesIfNeeded(serverUrl, [General.CHANNEL_USER_ROLE]), 'Fetching the roles');
}
