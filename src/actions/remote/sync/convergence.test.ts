// Others act at random, and so does the user of this device, while answers are late, old or lost and the connection
// breaks and comes back. In the end, device and server must hold the same. Where an administrator changes things, too, the
// device must show what a new one shows.

import {setTimeout as pause} from 'node:timers/promises';

import type {ChatServer} from '@chat_server/server';
import {
  changeLicense,
  changeRoles,
  changeTeamRoles,
  moveChannel,
  setPlugin,
  togglePermission,
} from '@chat_server/state/administration';
import {categoriesOf, createCategory, deleteCategory, orderCategories} from '@chat_server/state/category';
import {addToChannel} from '@chat_server/state/member';
import {preferenceOf} from '@chat_server/state/preference';
import {addToTeam, updateTeam} from '@chat_server/state/team';
import {presentThread} from '@chat_server/state/thread';
import {updateUser} from '@chat_server/state/user';
import {type Choose, chooser, seedsOr} from '@test/chance';
import {reconnect} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {listenTo} from '@test/listening';
import {shownRows} from '@test/shown_rows';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {switchToChannel} from '@/actions/local/channel_switch';
import {setSystemValue} from '@/actions/local/system';
import {toggleFavoriteChannel} from '@/actions/remote/category';
import {joinChannel, leaveChannel} from '@/actions/remote/channel_join';
import {markChannelAsRead, markPostAsUnread} from '@/actions/remote/channel_unread';
import {saveCollapsedThreads} from '@/actions/remote/collapsed_threads';
import {updateMe} from '@/actions/remote/current_user';
import {toggleMuteChannel} from '@/actions/remote/my_channel_settings';
import {saveNotifyProps} from '@/actions/remote/notify_props';
import {fetchPostsForChannel} from '@/actions/remote/post';
import {deletePost, togglePinPost} from '@/actions/remote/post_change';
import {createPost, type NewPost} from '@/actions/remote/post_create';
import {savePost, setDirectChannelVisible} from '@/actions/remote/preference';
import {toggleReaction} from '@/actions/remote/reaction';
import {createScheduledPost} from '@/actions/remote/scheduled_post_create';
import {deleteScheduledPost} from '@/actions/remote/scheduled_post_removal';
import {handleTeamChange} from '@/actions/remote/team_switch';
import {
  markThreadAsRead,
  markThreadAsUnread,
  updateTeamThreadsAsRead,
  updateThreadFollowing,
} from '@/actions/remote/thread';
import {NetworkManager} from '@/client/network_manager';
import {RETRY_DELAY} from '@/client/websocket/client';
import {DAY, HOUR, SECOND} from '@/constants/durations';
import {Events} from '@/constants/events';
import {RETRY_DELAYS} from '@/constants/network';
import {AGENTS_PLUGIN_ID, TACTORAS_PLUGIN_ID} from '@/constants/plugins';
import {setServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import type {PostModel} from '@/database/models/post';
import {getChannelById, getMyChannel, queryAllChannels} from '@/database/queries/channel';
import {queryReactionsForPost} from '@/database/queries/reaction';
import {queryShownPosts} from '@/database/queries/shown_posts';
import {observeCurrentChannelId} from '@/database/queries/system';
import {queryMyTeams} from '@/database/queries/team';
import {queryThreads} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {NavigationStore} from '@/managers/navigation/store';
import {beginReading, getChannelBeingRead} from '@/managers/reading';
import {WebsocketManager} from '@/managers/websocket/manager';
import {testDevice} from '@/platform/testing';
import type {RawCategory} from '@/types/category';
import type {RawPost} from '@/types/post';
import {delay} from '@/utils/promises';
import {forgetServer} from '@/utils/server_memory';

import {getCurrentTeamAndChannel} from './landing';

type Actor = ReturnType<ChatServer['as']>;

/** `alice` is the user on another device. */
type Scene = {
  serverUrl: string;
  server: ChatServer;
  alice: Actor;
  bob: Actor;
  teamId: string;
  channelId: string;
  post: RawPost;
  text: string;
};

type Deeds = Record<string, (scene: Scene) => unknown>;

const CHANNELS = ['channel', 'second', 'third'];
const TEAMS = ['team', 'other_team'];
const STEPS = 40;
/** How old the server's answers are. */
const LAGS_MS = [0, 300, 800, 1500];

// Other unit tests shorten these, but no copy of a real server is up to date so soon.
RETRY_DELAYS.splice(0, RETRY_DELAYS.length, 500, 1000, 2000);

const rootOf = (post: RawPost) => post.root_id || post.id;
const threadRoute = (post: RawPost) => `/api/v4/users/me/teams/team/threads/${rootOf(post)}`;

const DEEDS: Deeds = {
  archive: ({bob}) => bob.request('DELETE', '/api/v4/channels/third'),
  delete: ({bob, post}) => bob.delete(post.id),
  direct: ({server, bob, text}) => bob.post(server.addConversation('bob', 'alice').id, text),
  edit: ({bob, post, text}) => bob.edit(post.id, `${post.message} ${text}`),
  follow: ({alice, post}) => alice.request('PUT', `${threadRoute(post)}/following`),
  join: ({alice, channelId}) => alice.join(channelId),
  leave: ({alice, channelId}) => alice.leave(channelId),
  markUnread: ({alice, post}) => alice.request('POST', `/api/v4/users/me/posts/${rootOf(post)}/set_unread`, {}),
  mention: ({bob, channelId, text}) => bob.post(channelId, `@alice ${text}`),
  ownPost: ({alice, channelId, text}) => [alice.view(channelId), alice.post(channelId, text), alice.view(channelId)],
  ownReply: ({alice, post, text}) => [alice.view(post.channel_id), alice.reply(rootOf(post), text)],
  pin: ({bob, post}) => bob.request('POST', `/api/v4/posts/${post.id}/${post.is_pinned ? 'unpin' : 'pin'}`),
  post: ({bob, channelId, text}) => bob.post(channelId, text),
  react: ({bob, post}) => bob.react(post.id, 'smile'),
  read: ({alice, channelId}) => alice.view(channelId),
  readThread: ({server, alice, post}) => alice.request('PUT', `${threadRoute(post)}/read/${server.state.clock.now()}`),
  rename: ({bob, channelId, text}) => bob.request('PUT', `/api/v4/channels/${channelId}/patch`, {display_name: text}),
  reply: ({bob, post, text}) => bob.reply(rootOf(post), text),
  replyWithMention: ({bob, post, text}) => bob.reply(rootOf(post), `@alice ${text}`),
  restore: ({alice, bob}) => [bob.request('POST', '/api/v4/channels/third/restore'), alice.view('third')],
  unfollow: ({alice, post}) => alice.request('DELETE', `${threadRoute(post)}/following`),
  unreact: ({bob, post}) => bob.unreact(post.id, 'smile'),
};

/** What an administrator does. Many a deed takes back what it did the last time. */
const ADMINISTRATION: Deeds = {
  addToChannel: ({bob, channelId}) => bob.request('POST', `/api/v4/channels/${channelId}/members`, {user_id: 'user'}),
  addToTeam: ({bob, teamId}) => bob.request('POST', `/api/v4/teams/${teamId}/members`, {user_id: 'user'}),
  agents: ({server, text}) => togglePlugin(server, AGENTS_PLUGIN_ID, text),
  archiveTeam: ({bob, teamId}) => bob.request('DELETE', `/api/v4/teams/${teamId}`),
  channelAdmin: ({server: {state}, bob, channelId}) =>
    bob.request('PUT', `/api/v4/channels/${channelId}/members/user/schemeRoles`, {
      scheme_admin: !state.channelMembers.get(channelId, 'user')?.scheme_admin,
    }),
  checklists: ({server, text}) => togglePlugin(server, TACTORAS_PLUGIN_ID, text),
  convert: ({server: {state}, bob, channelId}) =>
    bob.request('PUT', `/api/v4/channels/${channelId}/privacy`, {
      privacy: state.channels.get(channelId)?.type === 'O' ? 'P' : 'O',
    }),
  customStatus: ({server}) => toggleSetting(server, 'EnableCustomUserStatuses', ['true', 'false']),
  guest: ({server}) => toggleRoles(server, ['system_guest', 'system_user']),
  /** No event tells of it, so it comes with a new start of the server. */
  license: ({server, text}) => [changeLicense(server.state, {Company: text}), server.dropSockets({forget: true})],
  midnight: () => jest.setSystemTime(Date.now() + 8 * HOUR),
  move({server: {state, user}, channelId, teamId}) {
    const team = state.teams.require(teamId);
    return team.delete_at === 0 && moveChannel(state, state.channels.require(channelId), team, user('bob'));
  },
  nameDisplay: ({server}) => toggleSetting(server, 'TeammateNameDisplay', ['full_name', 'username']),
  permission: ({server: {state}}) => togglePermission(state, 'channel_user', 'delete_public_channel'),
  postSize: ({server}) => toggleSetting(server, 'MaxPostSize', ['4000', '16383']),
  profile: ({server: {state, user}, text}) => updateUser(state, user('bob'), {nickname: text}),
  removeFromChannel: ({bob, channelId}) => bob.request('DELETE', `/api/v4/channels/${channelId}/members/user`),
  removeFromTeam: ({bob, teamId}) => bob.request('DELETE', `/api/v4/teams/${teamId}/members/user`),
  renameTeam: ({bob, teamId, text}) => bob.request('PUT', `/api/v4/teams/${teamId}/patch`, {display_name: text}),
  restoreTeam: ({bob, teamId}) => bob.request('POST', `/api/v4/teams/${teamId}/restore`),
  systemAdmin: ({server}) => toggleRoles(server, ['system_user system_admin', 'system_user']),
  teamAdmin: ({server: {state, user}, teamId}) => {
    const member = state.teamMembers.get(teamId, 'user');
    return (
      member?.delete_at === 0 &&
      changeTeamRoles(state, state.teams.require(teamId), user('alice'), {isAdmin: !member.scheme_admin})
    );
  },
  terms: ({server, text}) => {
    server.state.termsOfService.save({id: text, text});
    server.configure({EnableCustomTermsOfService: 'true', CustomTermsOfServiceId: text});
  },
  threads: ({server}) => toggleSetting(server, 'CollapsedThreads', ['always_on', 'disabled']),
};

/** What the user sets on another device. Many a deed takes back what it did the last time. */
const SETTINGS: Deeds = {
  addCategory: ({server: {state}, teamId, text}) => createCategory(state, 'user', teamId, text),
  collapse({server: {state}, alice, teamId}) {
    const [category] = categoriesOf(state, 'user', teamId).slice(1);
    return putCategories(alice, teamId, [{...category, collapsed: !category.collapsed}]);
  },
  customStatus: ({alice, text}) => alice.request('PUT', '/api/v4/users/me/status/custom', {emoji: 'smile', text}),
  deleteCategory({server: {state}, teamId}) {
    const own = categoriesOf(state, 'user', teamId).find(({type}) => type === 'custom');
    return own && deleteCategory(state, 'user', teamId, own.id);
  },
  group: ({server, text}) => server.addGroup({name: text, members: ['alice']}),
  groupConversation: ({server, bob, text}) => bob.post(server.addConversation('bob', 'alice', 'carol').id, text),
  hide: ({server, alice}) => putPreference(alice, 'direct_channel_show', 'other', String(isHidden(server, 'other'))),
  move({server: {state}, alice, teamId, channelId}) {
    const [category] = categoriesOf(state, 'user', teamId).filter(({channel_ids}) => !channel_ids.includes(channelId));
    return putCategories(alice, teamId, [{...category, channel_ids: [channelId, ...category.channel_ids]}]);
  },
  mute: ({server: {state}, alice}) =>
    alice.request('PUT', '/api/v4/channels/town-square/members/me/notify_props', {
      mark_unread:
        state.channelMembers.get('town-square', 'user')?.notify_props.mark_unread === 'all' ? 'mention' : 'all',
    }),
  nickname: ({alice, text}) => alice.request('PUT', '/api/v4/users/me/patch', {nickname: text}),
  orderCategories: ({server: {state}, teamId}) => {
    const ids = categoriesOf(state, 'user', teamId).map(({id}) => id);
    return orderCategories(state, 'user', teamId, [ids[0], ...ids.slice(1).reverse()]);
  },
  readThreads: ({alice, teamId}) => alice.request('PUT', `/api/v4/users/me/teams/${teamId}/threads/read`),
  save: ({alice, post}) => putPreference(alice, 'flagged_post', post.id, 'true'),
  schedule: ({alice, channelId, text}) => alice.request('POST', '/api/v4/posts/schedule', later(channelId, text)),
  threads: ({alice, text}) =>
    putPreference(alice, 'display_settings', 'collapsed_reply_threads', text.endsWith('1') ? 'off' : 'on'),
  threadUnread: ({server: {state}, alice, post}) =>
    state.channelMembers.has(post.channel_id, 'user') &&
    alice.request('POST', `${threadRoute(post)}/set_unread/${post.id}`),
  unsave: ({server: {state}, alice}) =>
    alice.request(
      'POST',
      '/api/v4/users/me/preferences/delete',
      state.preferences.valuesOf('user').filter(({category}) => category === 'flagged_post'),
    ),
  unschedule: ({server: {state}, alice}) =>
    alice.request('DELETE', `/api/v4/posts/schedule/${state.scheduledPosts.all().at(0)?.id}`),
};

/** What the user does on this device. */
const OWN_DEEDS: Deeds = {
  close: () => show('channel_list'),
  follow: ({serverUrl, post}) => updateThreadFollowing(serverUrl, 'team', rootOf(post), true),
  join: ({serverUrl, channelId}) => joinChannel(serverUrl, 'team', channelId),
  leave: ({serverUrl, channelId}) => leaveChannel(serverUrl, channelId),
  markUnread: ({serverUrl, post}) => markPostAsUnread(serverUrl, post.id),
  open: ({serverUrl, channelId}) => open(serverUrl, channelId),
  pin: ({serverUrl, post}) => togglePinPost(serverUrl, post.id),
  post: ({serverUrl, channelId, text}) => write(serverUrl, {channel_id: channelId, root_id: '', message: text}),
  react: ({serverUrl, post}) => toggleReaction(serverUrl, post.id, 'smile'),
  readThread: ({serverUrl, post}) => markThreadAsRead(serverUrl, 'team', rootOf(post)),
  reply: ({serverUrl, post, text}) =>
    write(serverUrl, {channel_id: post.channel_id, root_id: rootOf(post), message: text}),
};

/** What the user sets on this device. Nobody changes the same thing on two devices within a second. */
const OWN_SETTINGS: Deeds = {
  favorite: ({serverUrl, channelId}) => toggleFavoriteChannel(serverUrl, channelId),
  hide: ({serverUrl, server}) =>
    setDirectChannelVisible(serverUrl, server.addConversation('alice', 'carol').id, isHidden(server, 'carol')),
  mute: ({serverUrl}) => toggleMuteChannel(serverUrl, 'distant'),
  nickname: ({serverUrl, text}) => updateMe(serverUrl, {nickname: text}),
  notifications: ({serverUrl, text}) => saveNotifyProps(serverUrl, {mention_keys: text}),
  readThreads: ({serverUrl, teamId}) => updateTeamThreadsAsRead(serverUrl, teamId),
  save: ({serverUrl, post}) => savePost(serverUrl, post.id, true),
  schedule: ({serverUrl, channelId, text}) => createScheduledPost(serverUrl, later(channelId, text)),
  threads: ({serverUrl, text}) => saveCollapsedThreads(serverUrl, !text.endsWith('1')),
  threadUnread: ({serverUrl, post}) => markThreadAsUnread(serverUrl, 'team', rootOf(post), post.id),
  unfollow: ({serverUrl, post}) => updateThreadFollowing(serverUrl, 'team', rootOf(post), false),
  unsave: ({serverUrl, post}) => savePost(serverUrl, post.id, false),
  unschedule: ({serverUrl, server: {state}}) =>
    deleteScheduledPost(serverUrl, state.scheduledPosts.all().at(0)?.id ?? ''),
};

const ALL_BUT_WEBSOCKET = /^(?!.*websocket)/;

/**
 * Something before the server answers the next requests with pages of its own. What is deleted then must not seem so.
 */
const BEHIND_PROXY: Deeds = {
  delete: ({serverUrl, post}) => deletePost(serverUrl, post),
  login: ({server}) => server.answerByProxy(302, ALL_BUT_WEBSOCKET, {times: 20}),
  outage: ({server}) => server.answerByProxy(502, ALL_BUT_WEBSOCKET, {times: 20}),
  refusal: ({server}) => server.answerByProxy(401, ALL_BUT_WEBSOCKET, {times: 20}),
  restart: ({server}) => server.answerByProxy(404, ALL_BUT_WEBSOCKET, {times: 20}),
};

test.each(seedsOr('1-3,35,106,112,124,155,234,1087,5154,6211,20089,30089,63006,95019'))(
  'the device comes to hold what the server holds (seed %i)',
  async (seed) => {
    const isCollapsed = seed % 3 !== 0;
    const app = await connectedDevice(seed, isCollapsed ? 'always_on' : 'disabled');
    const choose = chooser(seed);
    await live(app, choose, [DEEDS, seed % 7 === 0 ? BEHIND_PROXY : DEEDS, OWN_DEEDS]);
    await actAtTheEnd(app, choose, DEEDS);

    const {server} = app;
    await eventually(async () => {
      // After several failures, the next synchronisation comes only after minutes.
      jest.advanceTimersByTime(1000);
      expect(await storedCounts(app)).toEqual(trueCounts(server, isCollapsed));
    });
    for (const {id} of channelsOfAlice(server)) {
      await eventually(() => expectSamePosts(app, id, isCollapsed));
    }
  },
);

test.each(seedsOr('9,40,62,90,181,63023,63028,740065'))(
  'the device shows what a new one shows, whatever an administrator changes (seed %i)',
  async (seed) => {
    testDevice.facts.setTablet(seed % 2 === 0);
    const app = await connectedDevice(seed, seed % 3 === 0 ? 'disabled' : 'always_on');
    const choose = chooser(seed);
    await live(app, choose, [DEEDS, ADMINISTRATION, ADMINISTRATION, OWN_DEEDS]);
    await actAtTheEnd(app, choose, ADMINISTRATION);
    giveTeam(app.server);
    await expectLikeNewDevice(app);

    const {serverUrl, database} = app;
    await eventually(() => expectPlace(app));
    const teamIds = await queryMyTeams(database).fetchIds();
    for (const id of [...teamIds, ...teamIds]) {
      await handleTeamChange(serverUrl, id);
      await expectPlace(app, id);
    }
  },
);

test.each(seedsOr('2,76,224,439,1019,5084,52015'))(
  'the device shows what a new one shows, whatever the user sets on one or the other (seed %i)',
  async (seed) => {
    const app = await connectedDevice(seed, 'default_on', (server) => {
      server.addUser({id: 'carol', username: 'carol'});
      server.addChannel({id: 'distant', name: 'distant', team_id: 'other_team'});
      server.as('bob').reply(server.as('bob').post('distant', '@alice first').id, '@alice second');
    });
    const choose = chooser(seed);
    await live(app, choose, [DEEDS, SETTINGS, SETTINGS, OWN_SETTINGS, OWN_DEEDS]);
    await actAtTheEnd(app, choose, SETTINGS);
    await expectLikeNewDevice(app);
  },
);

async function connectedDevice(seed: number, CollapsedThreads: string, prepare?: (server: ChatServer) => void) {
  const app = await signedInServer({
    config: {CollapsedThreads},
    prepare: (server) => {
      server.user('bob').roles = 'system_user system_admin';
      server.addTeam({id: 'other_team', display_name: 'Other'});
      CHANNELS.slice(1).forEach((id) => server.addChannel({id, name: id, display_name: id}));
      CHANNELS.forEach((id) => server.as('bob').post(id, 'first'));
      prepare?.(server);
    },
  });
  // There is no router here that would take the user out of a place that they have lost.
  [Events.CHANNEL_ARCHIVED, Events.LEAVE_CHANNEL, Events.LEAVE_TEAM, Events.LEFT_CHANNEL].forEach((loss) =>
    listenTo(loss, () => show('channel_list')),
  );
  // Nor a message list, which ends the reading when it goes.
  observeCurrentChannelId(app.database).subscribe((id) => id || beginReading(app.serverUrl, '')());
  // The app's timers run with the clock, but end with the test: some would go on for long after it.
  jest.useFakeTimers({advanceTimers: 5, doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate']});
  await WebsocketManager.createClient(app.serverUrl, app.server.tokenFor('alice'));
  await reconnect(app);
  const lag = chooser(seed)(LAGS_MS);
  app.server.lag(lag);
  // An app finds out by the first message whether a server's answers are late.
  await setSystemValue(app.serverUrl, 'COPIES_SEEN_AT', lag && Date.now());
  return app;
}

/** Signs in to the same server under another address. */
async function withNewDevice({server}: SignedInServer, work: (database: Database) => Promise<void>) {
  const serverUrl = server.url.replace('localhost', '127.0.0.1');
  await DatabaseManager.createServerDatabase({config: {dbName: serverUrl, identifier: serverUrl, serverUrl}});
  const token = server.tokenFor('alice');
  await setServerCredentials(serverUrl, token);
  await NetworkManager.createClient(serverUrl, token);
  await WebsocketManager.createClient(serverUrl, token);
  await WebsocketManager.initializeClient(serverUrl);
  try {
    await work(getServerDatabaseAndOperator(serverUrl).database);
  } finally {
    NetworkManager.invalidateClient(serverUrl);
    await WebsocketManager.invalidateClient(serverUrl);
    forgetServer(serverUrl);
  }
}

async function expectLikeNewDevice(app: SignedInServer) {
  // The new device gets the latest answers. This one has had older ones, and nobody tells it.
  await delay(Math.max(...LAGS_MS));
  app.server.lag(0);
  await withNewDevice(app, (newDatabase) =>
    eventually(async () => {
      // After several failures, the next synchronisation comes only after minutes.
      jest.advanceTimersByTime(100);
      expect(await shownRows(app.database)).toEqual(await shownRows(newDatabase));
    }),
  );
}

function putPreference(alice: Actor, category: string, name: string, value: string) {
  return alice.request('PUT', '/api/v4/users/me/preferences', [{user_id: 'user', category, name, value}]);
}

function putCategories(alice: Actor, teamId: string, categories: RawCategory[]) {
  return alice.request('PUT', `/api/v4/users/me/teams/${teamId}/channels/categories`, categories);
}

function isHidden({state}: ChatServer, userId: string) {
  return preferenceOf(state, 'user', 'direct_channel_show', userId) === 'false';
}

function later(channel_id: string, message: string) {
  return {channel_id, message, scheduled_at: Date.now() + DAY};
}

/** Whoever has no team sees no list that could be compared. */
function giveTeam({state, user}: ChatServer) {
  const team = state.teams.require('team');
  updateTeam(state, team, {delete_at: 0});
  addToTeam(state, team, user('alice'));
  addToChannel(state, state.channels.require('town-square'), user('alice'));
}

function toggleRoles({state, user}: ChatServer, [one, other]: [string, string]) {
  changeRoles(state, user('alice'), user('alice').roles === one ? other : one);
}

function toggleSetting(server: ChatServer, name: string, [one, other]: [string, string]) {
  server.configure({[name]: server.state.config[name] === one ? other : one});
}

function togglePlugin({state}: ChatServer, id: string, version: string) {
  setPlugin(state, id, state.pluginManifests.get(id) ? '' : version);
}

/** At about every tenth step the line breaks, or comes back. Half of the breaks cannot be resumed. */
async function live(app: SignedInServer, choose: Choose, tables: Deeds[]) {
  const {server, serverUrl} = app;
  const lineChanges = ['resumable', 'lost', ...Array<undefined>(18)];
  const begun: unknown[] = [];
  let mendLine: (() => void) | undefined;
  for (let step = 0; step < STEPS; step++) {
    const change = choose(lineChanges);
    if (change && mendLine) {
      mendLine();
      mendLine = undefined;
      // The app waits as long before it connects again.
      jest.setSystemTime(Date.now() + RETRY_DELAY);
      await reconnect(app);
    } else if (change) {
      mendLine = server.drop('/websocket');
      server.dropSockets({forget: change === 'lost'});
    }
    disturb(server, choose);
    begun.push(look(serverUrl));
    begun.push(...(await act(app, choose, tables, step)));
  }
  begun.push(look(serverUrl));
  show('channel_list');
  server.reset();
  await Promise.all(begun);
  // With the next connection, the device tells what the server could not hear before.
  server.dropSockets();
  await reconnect(app);
}

/**
 * What others do at first crosses the last synchronisation. Later it comes by events alone: none corrects any more what
 * the device makes of them.
 */
async function actAtTheEnd(app: SignedInServer, choose: Choose, deeds: Deeds) {
  for (let step = STEPS; step < STEPS + 20; step++) {
    if (step === STEPS + 10) {
      await untilSynchronised();
    }
    await act(app, choose, [deeds], step);
  }
}

/** A synchronisation after a gap is repeated some seconds later. */
async function untilSynchronised() {
  for (let waited = 0; waited < 10 * SECOND; waited += 100) {
    await jest.advanceTimersByTimeAsync(100);
    await pause(10);
  }
}

/** Does something, and gives what goes on afterwards. */
async function act({server, serverUrl}: SignedInServer, choose: Choose, tables: Deeds[], step: number) {
  const begun: unknown[] = [];
  const post = choose(server.state.posts.all().filter(({delete_at, type}) => !delete_at && !type));
  try {
    const deed = choose(Object.values(choose(tables)));
    const place = {teamId: TEAMS[step % TEAMS.length], channelId: choose(CHANNELS)};
    const actors = {alice: server.as('alice'), bob: server.as('bob')};
    const ending = deed({server, serverUrl, ...actors, ...place, post, text: `step ${step}`});
    begun.push(ending);
    // Nobody joins a channel on one device while leaving it on another.
    await (deed === OWN_DEEDS.leave && ending);
  } catch {
    // The server refuses what cannot be done, such as reading a channel that one has left.
  }
  await delay(choose([0, 0, 20]));
  return begun;
}

function open(serverUrl: string, channelId: string) {
  show('channel');
  return Promise.all([switchToChannel(serverUrl, channelId), fetchPostsForChannel(serverUrl, channelId)]);
}

function write(serverUrl: string, post: NewPost) {
  return Promise.all([open(serverUrl, post.channel_id), createPost(serverUrl, post)]);
}

/** Lets the next request fail or take long, or its answer. */
function disturb(server: ChatServer, choose: Choose) {
  const disturbance = choose(['delayAnswer', 'drop', 'loseAnswer', 'stall', ...Array<undefined>(16)] as const);
  if (disturbance) {
    const end = server[disturbance](({path}) => !path.endsWith('/websocket'), {times: 1});
    setTimeout(end, 300);
  }
}

/** The open channel tells the server of each message that shows in it. */
function look(serverUrl: string) {
  const channelId = getChannelBeingRead(serverUrl);
  return channelId && markChannelAsRead(serverUrl, channelId, {updateLocal: true});
}

function show(screen: string) {
  NavigationStore.updateFromNavigationState({routes: [{name: '(home)'}, {name: screen}]});
}

function channelsOfAlice({state}: ChatServer) {
  return state.channels.all().filter(({id, delete_at}) => !delete_at && state.channelMembers.has(id, 'user'));
}

function trueCounts(server: ChatServer, isCollapsed: boolean) {
  const {state} = server;
  const channels = channelsOfAlice(server).map((channel) => {
    const member = state.channelMembers.get(channel.id, 'user');
    const [total, read, mentions] = isCollapsed
      ? [channel.total_msg_count_root, member?.msg_count_root, member?.mention_count_root]
      : [channel.total_msg_count, member?.msg_count, member?.mention_count];
    return [channel.id, channel.team_id && channel.display_name, Math.max(0, Number(total) - Number(read)), mentions];
  });
  const threads = channelsOfAlice(server)
    .flatMap(({id}) => state.postsInChannel.of(id))
    .filter((post) => isCollapsed && !post.root_id && !post.delete_at)
    .map((root) => presentThread(state, root, 'user'))
    .filter((thread) => thread.is_following && thread.unread_replies > 0)
    .map((thread) => [thread.id, thread.reply_count, thread.unread_replies, thread.unread_mentions]);
  return [...channels, ...threads].map(String).sort();
}

async function storedCounts({database}: SignedInServer) {
  const stored = await queryAllChannels(database).where({deleteAt: 0}).fetch();
  const channels = stored.map(async ({id, teamId, displayName}) => {
    const member = await getMyChannel(database, id);
    return [id, teamId && displayName, member?.isUnread ? member.messageCount : 0, member?.mentionsCount];
  });
  const unread = await queryThreads(database, {includeDmGm: true, onlyUnreads: true}).fetch();
  const threads = unread.map((thread) => [thread.id, thread.replyCount, thread.unreadReplies, thread.unreadMentions]);
  return [...(await Promise.all(channels)), ...threads].map(String).sort();
}

/** The open channel, if there is one, belongs to the open team. Without one, the home opens the user's first team. */
async function expectPlace({database}: SignedInServer, wantedTeamId?: string) {
  const {teamId, channelId} = await getCurrentTeamAndChannel(database);
  const channel = await getChannelById(database, channelId);
  const teamIds = await queryMyTeams(database).fetchIds();
  expect(wantedTeamId ? [wantedTeamId] : [...teamIds, '']).toContain(teamId);
  expect([teamId, '']).toContain(channelId ? channel?.teamId : '');
}

/** As the channel shows once it is opened. What lies before its oldest post comes by scrolling. */
async function expectSamePosts({serverUrl, database, server: {state}}: SignedInServer, id: string, rootsOnly: boolean) {
  await fetchPostsForChannel(serverUrl, id);
  const shown = await queryShownPosts(database, id, {anchor: 0, depth: 1, rootsOnly}).fetch();
  const stored = shown
    .filter((post) => !post.deleteAt && !isUnsent(post, state))
    .map(async (post) => [
      post.id,
      post.message,
      post.isPinned,
      await queryReactionsForPost(database, post.id).fetchCount(),
    ]);
  const oldest = shown.at(-1)?.createAt ?? 0;
  const expected = state.postsInChannel
    .of(id)
    .filter((post) => !post.delete_at && post.create_at >= oldest && !(rootsOnly && post.root_id))
    .map((post) => [post.id, post.message, post.is_pinned, state.reactions.valuesOf(post.id).length]);
  expect((await Promise.all(stored)).reverse().map(String)).toEqual(expected.map(String));
}

/** A message that failed stays on the device, but never beside its copy on the server. */
function isUnsent({id, pendingPostId}: PostModel, {posts}: ChatServer['state']): boolean {
  return id === pendingPostId && !posts.all().some(({pending_post_id}) => pending_post_id === id);
}
