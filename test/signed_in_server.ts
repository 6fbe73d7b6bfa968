import {type ChatServer, startChatServer} from '@chat_server/server';

import {prepareCategoriesAndCategoriesChannels} from '@/actions/local/category';
import {prepareAllMyChannels} from '@/actions/local/channel_store';
import {prepareCommonSystemValues} from '@/actions/local/system';
import {prepareMyTeams} from '@/actions/local/team';
import {NetworkManager} from '@/client/network_manager';
import type {Client} from '@/client/rest';
import {POSTS} from '@/constants/action_type';
import {clearCachedServerCredentials, setServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {collectModels} from '@/database/operator/models';
import type {ServerDataOperator} from '@/database/operator/server';
import {WebsocketManager} from '@/managers/websocket/manager';
import {testDevice} from '@/platform/testing';
import {leaveServerCalls} from '@/plugins/calls/server_calls';
import {startUp} from '@/start_up';
import type {RawPost} from '@/types/post';
import {forgetServer} from '@/utils/server_memory';

import './printed_records';

export type Situation = {
  /**
   * Fills the server before the app connects. It has alice ("user"), bob ("other") and "team" with two channels:
   * "channel" and "town-square".
   */
  prepare?: (server: ChatServer) => void;
  config?: Record<string, string>;
  /** These posts are on the server and stored in the app, as one loaded stretch of each channel. */
  posts?: RawPost[];
  currentChannelId?: string;
};

export type SignedInServer = Awaited<ReturnType<typeof signedInServer>>;

const running: ChatServer[] = [];

startUp();

afterEach(async () => {
  jest.useRealTimers();
  for (const server of running.splice(0)) {
    // A call that goes on would be heard in the next test.
    leaveServerCalls(server.url);
    NetworkManager.invalidateClient(server.url);
    await WebsocketManager.invalidateClient(server.url);
    await server.close();
    // A later server may get the same port.
    forgetServer(server.url);
  }
  await DatabaseManager.factoryReset();
  clearCachedServerCredentials();
  testDevice.reset();
});

/**
 * Starts a practice server that the app does not know yet, and opens the app's own database. Both end with the test.
 */
export async function unknownServer(): Promise<ChatServer> {
  await DatabaseManager.init([]);
  const server = await startChatServer();
  running.push(server);
  return server;
}

/**
 * Signs alice in to a practice server, as after a synchronisation. The server is the active one. Client and tables are
 * real, and there is no websocket. `server.requests` starts empty.
 */
export async function signedInServer({prepare, config, posts = [], currentChannelId = ''}: Situation = {}) {
  const server = await unknownServer();
  const serverUrl = server.url;
  Object.assign(server.state.config, config);
  prepare?.(server);
  posts.forEach((post) => server.addPost({...post}));

  const identifier = server.state.config.DiagnosticId;
  await DatabaseManager.createServerDatabase({
    config: {dbName: serverUrl, displayName: 'Practice', identifier, serverUrl},
  });
  await DatabaseManager.setActiveServerDatabase(serverUrl);
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const token = server.tokenFor('alice');
  await setServerCredentials(serverUrl, token);
  const client = await NetworkManager.createClient(serverUrl, token);

  await storeSettings(server, client, operator);
  await storeMemberships(client, operator, currentChannelId);
  await storePosts(operator, posts);
  server.reset();
  return {serverUrl, database, operator, client, server};
}

async function storeSettings({state}: ChatServer, client: Client, operator: ServerDataOperator) {
  const configs = Object.entries(state.config).map(([id, value = '']) => ({id, value}));
  const models = await collectModels(operator.database, [
    operator.handleConfigs({configs, configsToDelete: [], prepareRecordsOnly: true}),
    operator.handleSystem({systems: [{id: 'LICENSE', value: {...state.license}}], prepareRecordsOnly: true}),
    operator.handleRole({roles: await client.getRolesByNames([...state.roles.keys()]), prepareRecordsOnly: true}),
    operator.handlePreferences({preferences: await client.getMyPreferences(), prepareRecordsOnly: true}),
  ]);
  await operator.database.write(models);
}

async function storeMemberships(client: Client, operator: ServerDataOperator, currentChannelId: string) {
  const [me, users, teams, teamMembers, channels, members] = await Promise.all([
    client.getMe(),
    client.getProfiles(),
    client.getMyTeams(),
    client.getMyTeamMembers(),
    client.getAllChannelsFromAllTeams(0, false),
    client.getAllMyChannelMembersFromAllTeams(0, 200),
  ]);
  const sidebars = await Promise.all(teams.map((team) => client.getCategories('me', team.id)));
  const models = await collectModels(operator.database, [
    prepareCommonSystemValues(operator, {currentUserId: me.id, currentTeamId: teams.at(0)?.id, currentChannelId}),
    operator.handleUsers({users: [me, ...users.filter(({id}) => id !== me.id)], prepareRecordsOnly: true}),
    prepareCategoriesAndCategoriesChannels(
      operator,
      sidebars.flatMap(({categories}) => categories),
    ),
    ...prepareMyTeams(operator, teams, teamMembers),
    ...(await prepareAllMyChannels(operator, channels, members)),
  ]);
  await operator.database.write(models);
}

async function storePosts(operator: ServerDataOperator, all: RawPost[]) {
  for (const channelId of new Set(all.map((post) => post.channel_id))) {
    const posts = all.filter((post) => post.channel_id === channelId).sort((a, b) => b.create_at - a.create_at);
    await operator.handlePosts({
      actionType: POSTS.RECEIVED_IN_CHANNEL,
      order: posts.map(({id}) => id),
      posts,
      prepareRecordsOnly: false,
    });
  }
}
