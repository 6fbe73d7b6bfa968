import {type ActionResult, localAction, modelsOf, orThrow, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {addChannelToDefaultCategory, handleConvertedGMCategories} from '@/actions/local/category';
import {prepareNewChannel} from '@/actions/local/channel_store';
import {General} from '@/constants/general';
import {Preferences} from '@/constants/preference';
import type {ServerDataOperator} from '@/database/operator/server';
import {getChannelById, getChannelByName, getMyChannel} from '@/database/queries/channel';
import {getCurrentUserId} from '@/database/queries/system';
import {getCurrentUser} from '@/database/queries/user';
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import type {RawPreference} from '@/types/preference';
import type {RawTeam} from '@/types/team';
import {generateChannelNameFromDisplayName, getDirectChannelName} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {unique} from '@/utils/lists';
import {logError} from '@/utils/log';
import {withMark} from '@/utils/promises';
import {serverNow} from '@/utils/server_time';

import {fetchMyChannel} from './channel';
import {whileConverting} from './channel_change';
import {fetchMissingDirectChannelsInfo} from './channel_name';
import {switchToChannelById} from './channel_switch';
import {openChannelIfNeeded, savePreference} from './preference';
import {fetchRolesIfNeeded} from './role';

type Conversation = Promise<ActionResult<{data: RawChannel}>>;

const {CHANNEL_OPEN_TIME, DIRECT_CHANNEL_SHOW, GROUP_CHANNEL_SHOW} = Preferences.CATEGORIES;

const NO_CURRENT_USER = {error: 'Cannot get the current user'};

/** Opens the direct conversation with a user, which is made if there is none yet. */
export function makeDirectChannel(
  serverUrl: string,
  userId: string,
  {displayName = '', shouldSwitch = true} = {},
): Conversation {
  return localAction('makeDirectChannel', serverUrl, async ({database}) => {
    const stored = await getChannelByName(database, '', getDirectChannelName(await getCurrentUserId(database), userId));
    const result = stored ? {data: stored.toApi()} : await createDirectChannel(serverUrl, userId, displayName);
    if (shouldSwitch && !('error' in result)) {
      startDetached(switchToChannelById(serverUrl, result.data.id), 'Opening a direct conversation');
    }
    return result;
  });
}

/** The same for a group conversation. `userIds` are the other members. */
export function makeGroupChannel(serverUrl: string, userIds: string[], {shouldSwitch = true} = {}): Conversation {
  return localAction('makeGroupChannel', serverUrl, async ({database}) => {
    const result = await createGroupChannel(serverUrl, [await getCurrentUserId(database), ...userIds]);
    if (!shouldSwitch || 'error' in result) {
      return result;
    }
    if (!(await getMyChannel(database, result.data.id))) {
      orThrow(await fetchMyChannel(serverUrl, result.data.id));
      await addChannelToDefaultCategory(serverUrl, result.data, {prepareRecordsOnly: false});
      await fetchMissingDirectChannelsInfo(serverUrl, [result.data]);
    }
    startDetached(switchToChannelById(serverUrl, result.data.id), 'Opening a group conversation');
    return result;
  });
}

/** Without a `displayName` the conversation is named after the other user. */
export function createDirectChannel(serverUrl: string, userId: string, displayName = ''): Conversation {
  return whileCreating(serverUrl, [userId], () =>
    remoteAction(
      'createDirectChannel',
      serverUrl,
      async ({client, database, operator}) => {
        const me = await getCurrentUser(database);
        if (!me) {
          return NO_CURRENT_USER;
        }
        const stored = await getChannelByName(database, '', getDirectChannelName(me.id, userId));
        if (stored) {
          startDetached(openChannelIfNeeded(serverUrl, stored.id), 'Showing a direct conversation');
          return {data: stored.toApi()};
        }

        const channel = await client.createDirectChannel([userId, me.id]);
        if (displayName) {
          channel.display_name = displayName;
        } else {
          await fetchMissingDirectChannelsInfo(serverUrl, [channel], {fetchOnly: true});
        }
        const shown = {user_id: me.id, category: DIRECT_CHANNEL_SHOW, name: userId, value: 'true'};
        await storeConversation('createDirectChannel', serverUrl, operator, {channel, userIds: [me.id, userId], shown});
        return {data: channel};
      },
      {hasNoEcho: true},
    ),
  );
}

/** `userIds` include the current user. A conversation that already has messages is given back, but not stored. */
function createGroupChannel(serverUrl: string, userIds: string[]): Conversation {
  return whileCreating(serverUrl, userIds, () =>
    remoteAction(
      'createGroupChannel',
      serverUrl,
      async ({client, database, operator}) => {
        const me = await getCurrentUser(database);
        if (!me) {
          return NO_CURRENT_USER;
        }
        const channel = await client.createGroupChannel(userIds);
        if (channel.total_msg_count > 0) {
          startDetached(openChannelIfNeeded(serverUrl, channel.id), 'Showing a group conversation');
          return {data: channel};
        }

        const named = await fetchMissingDirectChannelsInfo(serverUrl, [channel], {fetchOnly: true});
        if (!('error' in named) && named.directChannels.length > 0) {
          const shown = {user_id: me.id, category: GROUP_CHANNEL_SHOW, name: channel.id, value: 'true'};
          await storeConversation('createGroupChannel', serverUrl, operator, {channel, userIds, shown});
        }
        return {data: channel};
      },
      {hasNoEcho: true},
    ),
  );
}

/** The teams into which a group conversation can move as a private channel. */
export function fetchGroupMessageMembersCommonTeams(
  serverUrl: string,
  channelId: string,
): Promise<ActionResult<{teams: RawTeam[]}>> {
  return remoteAction('getGroupMessageMembersCommonTeams', serverUrl, async ({client}) => ({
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

function whileCreating(serverUrl: string, userIds: string[], create: () => Conversation): Conversation {
  const markCreating = (teammates: string[]) => () => EphemeralStore.setCreatingDMorGMTeammates(serverUrl, teammates);
  return withMark(markCreating(userIds), markCreating([]), create);
}

/** Stores all that is needed to open a new conversation before the server has sent any event about it. */
async function storeConversation(
  batchName: string,
  serverUrl: string,
  operator: ServerDataOperator,
  {channel, userIds, shown}: {channel: RawChannel; userIds: string[]; shown: RawPreference},
): Promise<void> {
  const openTime = {...shown, category: CHANNEL_OPEN_TIME, name: channel.id, value: String(serverNow(serverUrl))};
  const saved = await savePreference(serverUrl, [shown, openTime], {prepareRecordsOnly: true});
  const memberships = unique(userIds).map((userId) => newMembership(channel, userId));
  const changes = [
    'error' in saved ? undefined : saved.preferences,
    ...(await prepareNewChannel(serverUrl, operator, channel, memberships)),
  ];
  await storeChanges(operator, changes, batchName);
  startDetached(fetchRolesIfNeeded(serverUrl, [General.CHANNEL_USER_ROLE]), 'Fetching the roles');
}

function newMembership(channel: RawChannel, userId: string): RawChannelMembership {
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
