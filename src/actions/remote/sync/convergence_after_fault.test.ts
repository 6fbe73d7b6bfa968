// One request of a synchronisation, of an event or of an opening fails, once or as often as the device repeats it.
// After the next synchronisation the device must hold what it holds when nothing fails.

import type {ChatServer} from '@chat_server/server';
import {changeLicense, togglePermission} from '@chat_server/state/administration';
import {createRun, enableRuns} from '@chat_server/state/run';
import {updateUser} from '@chat_server/state/user';
import {chooser, seedsOr} from '@test/chance';
import {reconnect} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {aPropertyValue} from '@test/fixtures';
import {signedInServer, type SignedInServer} from '@test/signed_in_server';

import {fetchChannelStats} from '@/actions/remote/channel';
import {switchToChannelById} from '@/actions/remote/channel_switch';
import {fetchPostsForChannel} from '@/actions/remote/post';
import {fetchAndSwitchToThread} from '@/actions/remote/thread';
import {CLASSIFICATIONS_GROUP_NAME} from '@/constants/classification';
import {DAY, HOUR, MINUTE, SECOND} from '@/constants/durations';
import {queryAllMyChannel} from '@/database/queries/channel';
import {getCurrentChannelId} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import {serverSchema} from '@/database/schema/server';
import {NavigationStore} from '@/managers/navigation/store';
import {setCurrentThreadId} from '@/managers/reading';
import {WebsocketManager} from '@/managers/websocket/manager';
import {preciseNow} from '@/platform/time';
import {unique} from '@/utils/lists';

/**
 * The last of these belongs to team `far`, so whatever is done for each channel also reaches past
 * the first team. The same ids later serve as names of emoji and as ids of property values.
 */
const CHANNELS = ['channel', 'second', 'distant'];
/**
 * On the faked clock a play starts at 9:00, strangers write at 9:30, the rest changes at 10:00,
 * and the repeated synchronisation comes at 11:00.
 */
const START = Date.UTC(2030, 0, 7, 9);
const CHANGES = Date.UTC(2030, 0, 7, 10);

/** What happens before something goes wrong, and meanwhile. */
const MOMENTS = {
  channel: {before: catchUp, during: openQuietChannel},
  event: {before: () => {}, during: changeAll},
  /** The device has lost all that it had. */
  first: {
    // The sockets drop before anything changes, so the changes cannot arrive as events and only
    // the synchronisation in `during` can bring them.
    async before(app: SignedInServer) {
      app.server.dropSockets({forget: true});
      changeAll(app);
      await app.database.emptyTables(serverSchema.models.map(({schema}) => schema.name));
    },
    during: reconnect,
  },
  synchronisation: {
    before(app: SignedInServer) {
      app.server.dropSockets({forget: true});
      changeAll(app);
    },
    during: reconnect,
  },
  thread: {
    // The thread's root, `quiet_root`, exists only once `changeAll` has run, so the device must
    // catch up before it can open that channel and thread.
    async before(app: SignedInServer) {
      await catchUp(app);
      await openQuietChannel(app);
    },
    during({serverUrl}: SignedInServer) {
      show('channel', 'thread');
      return fetchAndSwitchToThread(serverUrl, 'quiet_root');
    },
  },
};

type Moment = keyof typeof MOMENTS;

/** Begins the trouble, and gives the function that ends it. */
type Trouble = (server: ChatServer) => () => void;

/**
 * Picks the requests that a fault applies to; the others are answered as usual.
 */
type Hits = (request: {method: string; url: string}) => boolean;

/**
 * `times` limits how many matching requests fail, and with `Infinity` they fail until the returned
 * function is called. A seed chooses among these keys, so adding or moving one can change what an
 * existing seed tests.
 */
const FAULTS: Record<string, (server: ChatServer, hits: Hits, times: number) => () => void> = {
  busy: (server, hits, times) => server.answerWith(429, hits, {times}),
  // Twenty seconds is longer than the quiet that `rest` waits for, so a device that obeys the
  // header may still be waiting when the fault ends.
  busyForLong: (server, hits, times) => server.answerWith(429, hits, {times, headers: {'Retry-After': '20'}}),
  empty: (server, hits, times) => server.answerWith(200, hits, {times, body: Buffer.alloc(0)}),
  login: (server, hits, times) => server.answerByProxy(200, hits, {times}),
  lost: (server, hits, times) => server.loseAnswer(hits, {times}),
  outage: (server, hits, times) => server.answerByProxy(502, hits, {times}),
};

/**
 * Holds promises rather than results, so seeds that draw the same moment share one undisturbed
 * play.
 */
const calmRuns = new Map<Moment, ReturnType<typeof play>>();

test.each(seedsOr('55,104,164,232,474,1158'))(
  'the device makes up for a request that failed (seed %i)',
  async (seed) => {
    // The draws depend on their order: moment, fault, request, times. The calm play has to come
    // between them, because the request is drawn from those that this moment really makes.
    const choose = chooser(seed);
    const moment = choose(Object.keys(MOMENTS) as Moment[]);
    const calm = await playCalmly(moment);
    const fault = choose(Object.keys(FAULTS));
    const request = choose(calm.requests);
    const times = choose([1, Infinity]);
    // Requests are matched by name, since generated ids and times in the URL differ between the
    // calm play and this one.
    const {rows} = await play(moment, (server) => FAULTS[fault](server, (sent) => nameOf(sent) === request, times));
    // The four drawn values stand on both sides and so never differ; they are there to show in a
    // failure what the seed had drawn. Only `rows` decides.
    expect({moment, fault, request, times, rows}).toEqual({moment, fault, request, times, rows: calm.rows});
  },
);

test('behind a limit of ten requests at once and five a second, a device still gets everything', async () => {
  // With `isLast` no second synchronisation follows, so the device has to obtain everything by
  // repeating what was refused. It is compared with a calm play that did synchronise again.
  const {rows, seconds} = await play('synchronisation', limitRequests, {isLast: true});
  expect(rows).toEqual((await playCalmly('synchronisation')).rows);
  // Usually 15, and as many as 60 if chance lets a request be refused four times.
  expect(seconds).toBeLessThan(90);
});

function limitRequests(server: ChatServer) {
  let allowance = 10;
  let askedAt = preciseNow();
  return server.answerWith(429, ({url}) => {
    if (url.includes('/websocket')) {
      // `reconnect` opens the websocket again and again until it is open.
      return false;
    }
    // The allowance grows by five a second up to ten. After ten requests at once it is 0; 100 ms
    // later it is 0.5 and a request is refused, but after 200 ms it is 1 and one passes. Three
    // idle seconds would give 15, which is cut to 10.
    allowance = Math.min(10, allowance + (5 * (preciseNow() - askedAt)) / SECOND);
    // This moves on for refused requests too, because their waiting time has just been added and
    // would otherwise count twice.
    askedAt = preciseNow();
    const isOneTooMany = allowance < 1;
    // A refused request costs nothing, so repeating early does not postpone the moment when one is
    // let through.
    allowance -= isOneTooMany ? 0 : 1;
    return isOneTooMany;
  });
}

function playCalmly(moment: Moment) {
  const run = calmRuns.get(moment) ?? play(moment);
  calmRuns.set(moment, run);
  return run;
}

/**
 * Gives the requests of that moment and how long they took, and what the device holds after the next synchronisation,
 * or without one.
 */
async function play(moment: Moment, trouble: Trouble = () => () => {}, {isLast = false} = {}) {
  // Each play sets the clock back to `START`, so two plays in one test have the same times. The
  // callbacks left unfaked let promises and real network traffic proceed while timers are faked.
  jest.useFakeTimers({advanceTimers: 5, doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate'], now: START});
  const config = {CollapsedThreads: 'always_on', FeatureFlagClassificationMarkings: 'true'};
  const app = await signedInServer({prepare, config});
  const {server, serverUrl, database} = app;
  setCurrentThreadId('');
  await WebsocketManager.createClient(serverUrl, server.tokenFor('alice'));
  await reconnect(app);
  await switchToChannelById(serverUrl, 'channel');
  show('channel');
  await rest(server);

  await MOMENTS[moment].before(app);
  // Forgets the requests of signing in and of `before`, so that only those of `during` can be
  // drawn for a fault.
  server.received.length = 0;
  const begunAt = preciseNow();
  // The trouble starts only now, so the preparation succeeds in every play and both devices begin
  // from the same state.
  const relent = trouble(server);
  await MOMENTS[moment].during(app);
  await rest(server);
  // Sorted and without repeats, so that a seed's choice does not hang on the order in which the
  // requests arrived.
  const requests = unique(server.received.map(nameOf)).sort();
  // This includes the 10.5 quiet seconds with which `rest` ends, so even a play without delays
  // takes longer than that.
  const seconds = (preciseNow() - begunAt) / SECOND;
  // A fault with `Infinity` would otherwise go on into the synchronisation that is meant to make
  // up for it.
  relent();

  if (!isLast) {
    server.dropSockets({forget: true});
    // Each synchronisation asks for the last minute once more, and must not need that.
    jest.setSystemTime(CHANGES + HOUR);
    await reconnect(app);
    await rest(server);
  }
  const openId = await getCurrentChannelId(database);
  // The open channel is left out, because fetching its posts here would hide that the
  // synchronisation had missed them.
  const closedIds = (await queryAllMyChannel(database).fetchIds()).filter((id) => id !== openId);
  // These are brought up to date when they open.
  await Promise.all(closedIds.flatMap((id) => [fetchPostsForChannel(serverUrl, id), fetchChannelStats(serverUrl, id)]));
  await rest(server);
  const rows = await rowsOf(database);
  await WebsocketManager.invalidateClient(serverUrl);
  return {requests, seconds, rows};
}

/**
 * Leaves a device that already holds all changes, so that what follows concerns only the opening
 * of a channel or thread.
 */
async function catchUp(app: SignedInServer) {
  app.server.dropSockets({forget: true});
  changeAll(app);
  await reconnect(app);
  await rest(app.server);
}

async function openQuietChannel({serverUrl, server}: SignedInServer) {
  await switchToChannelById(serverUrl, 'quiet');
  await rest(server);
}

/** A name that a request keeps when it is repeated later. */
function nameOf({method, url}: {method: string; url: string}): string {
  // `since=1894010400000` becomes `since=TIME`, while a short number such as `per_page=60` stays.
  // Requests that differ only in a generated id share one name, so a fault can hit several of
  // them.
  return `${method} ${url}`.replace(/p[0-9a-f]{25}/g, 'ID').replace(/\d{6,}/g, 'TIME');
}

function show(...screens: string[]) {
  NavigationStore.updateFromNavigationState({routes: ['(home)', ...screens].map((name) => ({name}))});
}

function prepare(server: ChatServer) {
  const {state} = server;
  server.user('bob').roles = 'system_user system_admin';
  ['carol', 'ida'].forEach((id) => server.addUser({id, username: id}));
  server.addTeam({id: 'far', display_name: 'Far'});
  ['second', 'third', 'fourth', 'quiet'].forEach((id) => server.addChannel({id, name: id, display_name: id}));
  server.addChannel({id: 'distant', name: 'distant', display_name: 'Distant', team_id: 'far'});
  server.addConversation('alice', 'bob');
  enableRuns(state);
  // Dated 8:59, before the device first connects. Alice's replies make her a participant in the
  // threads that `change` continues.
  state.clock.at(START - MINUTE, () => {
    for (const channel_id of CHANNELS) {
      server.addPost({id: `${channel_id}_root`, channel_id, user_id: 'other', message: `Hello ${channel_id}`});
      server.as('alice').reply(`${channel_id}_root`, 'Hi');
    }
  });
}

function changeAll({server}: SignedInServer) {
  jest.setSystemTime(CHANGES);
  server.state.clock.at(CHANGES - HOUR / 2, () => strangersWrite(server));
  server.state.clock.at(CHANGES, () => change(server));
  // One second on, times that the device sets itself fall outside the second whose times `rowsOf`
  // tells apart.
  jest.setSystemTime(CHANGES + SECOND);
}

/** Lets people write whom the device does not know yet. */
function strangersWrite(server: ChatServer) {
  // Dora needs both teams because she writes in `distant` as well.
  server.addUser({id: 'dora', username: 'dora', teamIds: ['team', 'far']});
  ['erik', 'frank', 'gina', 'hank'].forEach((id) => server.addUser({id, username: id}));
  for (const channel_id of CHANNELS) {
    // Erik is only mentioned and never writes, so his profile cannot be found through the author
    // of a post. The emoji is named here before `change` adds it.
    server.addPost({channel_id, user_id: 'dora', message: `Is @erik here? :${channel_id}:`});
  }
  // The fixed id lets the thread moment open this post. Frank, Gina and Hank enter as author,
  // replier and mention.
  server.addPost({id: 'quiet_root', channel_id: 'quiet', user_id: 'frank', message: 'Is @hank here?'});
  server.as('gina').reply('quiet_root', 'No');
}

/** Changes something of all that a device keeps. */
function change(server: ChatServer) {
  const {state, user} = server;
  // Alice is the user of the device, and her id in the requests below is `user`.
  const alice = server.as('alice');
  const bob = server.as('bob');
  server.configure({MaxPostSize: '4000'});
  changeLicense(state, {Company: 'Changed'});
  togglePermission(state, 'channel_user', 'delete_public_channel');
  bob.request('PUT', '/api/v4/teams/far/patch', {display_name: 'Farther'});
  server.addTeam({id: 'new_team', display_name: 'New', members: ['bob']});
  // The team is created without Alice, who joins by a separate request; the channel `fifth`
  // follows the same pattern.
  bob.request('POST', '/api/v4/teams/new_team/members', {user_id: 'user'});
  server.addChannel({id: 'fifth', name: 'fifth', display_name: 'Fifth', members: ['bob']});
  bob.request('POST', '/api/v4/channels/fifth/members', {user_id: 'user'});
  bob.request('PUT', '/api/v4/channels/third/patch', {display_name: 'Renamed'});
  // Here the device has to lose something: a channel that it already had.
  bob.request('DELETE', '/api/v4/channels/fourth/members/user');
  alice.request('PUT', '/api/v4/users/me/preferences', [
    {user_id: 'user', category: 'flagged_post', name: 'channel_root', value: 'true'},
  ]);
  alice.request('PUT', '/api/v4/users/me/patch', {nickname: 'Al'});
  alice.request('PUT', '/api/v4/channels/second/members/user/notify_props', {mark_unread: 'mention'});

  updateUser(state, user('ida'), {first_name: 'Ida', last_picture_update: state.clock.now()});

  for (const channel_id of CHANNELS) {
    // Continues a thread in which Alice has replied and mentions her, so both the thread and the
    // mentions change.
    bob.reply(`${channel_id}_root`, `@alice in ${channel_id}`);
    server.addEmoji(channel_id);
    createRun(state, {name: `Run ${channel_id}`, channel_id, team_id: 'team', owner_user_id: 'user'}, []);
    bob.request('POST', `/api/v4/channels/${channel_id}/bookmarks`, {
      type: 'link',
      display_name: `Bookmark ${channel_id}`,
      link_url: 'https://example.com',
    });
    // Classifications are switched on by the feature flag in the configuration that `play` passes.
    state.propertyValues.set(
      CLASSIFICATIONS_GROUP_NAME,
      channel_id,
      aPropertyValue({id: channel_id, target_type: 'channel', target_id: channel_id, value: 'secret'}),
    );
  }
  bob.post('quiet', 'Back to work');
  // Alice views the channel after Bob's post; the other way round the post would remain unread.
  alice.view('quiet');
  bob.react('channel_root', 'smile');
  bob.edit('second_root', 'Hello again');
  bob.request('POST', '/api/v4/posts/second_root/pin');
  updateUser(state, user('bob'), {first_name: 'Robert', last_picture_update: state.clock.now()});
  bob.post(server.addConversation('carol', 'alice').id, 'A direct message');
  bob.post(server.addConversation('bob', 'alice', 'dora').id, 'A message for a group');
  server.addGroup({name: 'designers', members: ['alice', 'bob']});
  // A day ahead lies beyond the end of the play at about 11:00, so these posts are still waiting
  // when the rows are compared.
  alice.request('POST', '/api/v4/posts/schedule', {channel_id: 'third', message: 'Later', scheduled_at: CHANGES + DAY});
  alice.request('POST', '/api/v4/posts/schedule', {
    channel_id: 'distant',
    message: 'Soon',
    scheduled_at: CHANGES + DAY,
  });
  server.addAgent({id: 'agent'});
}

/** What depends on how something came, and not on what it is. */
const NOT_COMPARED = new Set(['lastFetchedAt', 'manuallyUnread', 'status', 'viewedAt']);

/** What differs from one run to the next is replaced by a word. The times of the changes are told apart. */
async function rowsOf(database: Database): Promise<string[]> {
  const rows = serverSchema.models.map(async ({schema: {name}}) => {
    const all = await database.table(name).fetch();
    // Returning undefined drops a key at any depth. The message count is removed only if
    // `isUnread` follows it in the same row, so the order of the keys matters. A time of
    // 1894010400007 becomes `+7`, whereas 1894010401000, a second after the changes, becomes
    // `TIME`.
    return all.map((row) =>
      `${name} ${JSON.stringify(row, (key, value) => (NOT_COMPARED.has(key) ? undefined : value))}`
        .replace(/p[0-9a-f]{25}|[0-9a-f]{8}-[0-9a-f-]{27}/g, 'ID')
        // A channel that was read keeps the number of what has come since.
        .replace(/"messageCount":\d+(?=.*"isUnread":false)/, '')
        .replace(/localhost:\d+|practice\d+/g, 'HOST')
        .replace(/\b\d{13}(\.\d+)?\b/g, (time) =>
          Math.floor(Number(time) / SECOND) === CHANGES / SECOND ? `+${Number(time) - CHANGES}` : 'TIME',
        ),
    );
  });
  // Sorting comes after the replacements, so neither random ids nor the order of arrival affects
  // the comparison. A row whose value is an empty list counts as no row at all.
  return (await Promise.all(rows))
    .flat()
    .filter((row) => !row.endsWith('"value":[]}'))
    .sort();
}

/** Waits until the device has asked nothing for ten seconds. */
async function rest(server: ChatServer) {
  // Each round adds half a second of quiet and any new request sets it back to 0, so the wait ends
  // at 10.5, after 21 quiet rounds in a row.
  let [seen, quietSeconds] = [0, 0];
  await eventually(
    () => {
      // Moves the faked clock so that delayed repeats fall due quickly, while the real pause of 5
      // ms between rounds leaves time for answers to arrive.
      jest.advanceTimersByTime(SECOND / 2);
      quietSeconds = server.received.length === seen ? quietSeconds + 0.5 : 0;
      seen = server.received.length;
      expect(quietSeconds).toBeGreaterThan(10);
    },
    {pauseMs: 5},
  );
}
