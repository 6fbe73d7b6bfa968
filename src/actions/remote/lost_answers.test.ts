import {sendDuePosts} from '@chat_server/state/scheduled_post';
import {stopClock} from '@test/clock';
import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {aPost} from '@test/fixtures';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {moveDraftToThread, updateDraftMessage} from '@/actions/local/draft';
import {removeDraft} from '@/actions/local/draft_text';
import {DAY, MINUTE, SECOND} from '@/constants/durations';
import {getChannelByName, getMyChannel} from '@/database/queries/channel';
import {getDraft} from '@/database/queries/draft';
import {getPostById} from '@/database/queries/post';
import {queryScheduledPost} from '@/database/queries/scheduled_post';
import {getClaimedScheduledPosts} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import * as slots from '@/managers/websocket/slots';
import {control as disk} from '@/platform/sqlite/driver.sim';
import {forgetServer} from '@/utils/server_memory';

import {createChannel} from './channel_change';
import {joinChannel} from './channel_join';
import {removeMemberFromChannel, updateChannelMemberSchemeRoles} from './channel_member';
import {markPostAsUnread} from './channel_unread';
import {fetchPostsForChannel} from './post';
import {deletePost} from './post_change';
import {createPost} from './post_create';
import {fetchScheduledPosts, updateScheduledPost} from './scheduled_post';
import {createScheduledPost, scheduleDraft} from './scheduled_post_create';
import {claimScheduledPost} from './scheduled_post_removal';
import {handleReconnect} from './sync/reconnect';

type Change = {
  request: RegExp;
  make: (app: SignedInServer) => Promise<object>;
  find: (database: Database) => Promise<unknown>;
};

test.each<Change>([
  {
    request: /POST .*members$/,
    make: ({serverUrl, server}) => joinChannel(serverUrl, 'team', server.addChannel({id: 'new', members: ['bob']}).id),
    find: (database) => getMyChannel(database, 'new'),
  },
  {
    request: /POST .*channels$/,
    make: ({serverUrl}) => createChannel(serverUrl, 'Fresh', '', '', 'O'),
    find: (database) => getChannelByName(database, 'team', 'fresh'),
  },
  {
    request: /POST .*schedule$/,
    make: ({serverUrl}) =>
      createScheduledPost(serverUrl, {channel_id: 'channel', message: 'later', scheduled_at: Date.now() + DAY}),
    find: (database) => queryScheduledPost(database, 'channel').fetchFirst(),
  },
])(
  'a change that was made comes to this device although the answer to $request is lost',
  async ({request, make, find}) => {
    const app = await connectedServer();
    slots.handleReconnect.fill(handleReconnect);
    app.server.loseAnswer(request);
    expect(await make(app)).toHaveProperty('error');
    await eventually(async () => expect(await find(app.database)).toBeDefined());
  },
);

test.each<Pick<Change, 'make'> & {name: string}>([
  {name: 'new channel', make: ({serverUrl}) => createChannel(serverUrl, 'Fresh', '', '', 'O')},
  {name: 'mark as unread', make: ({serverUrl}) => markPostAsUnread(serverUrl, 'post')},
  {
    name: 'change of roles',
    make: ({serverUrl}) =>
      updateChannelMemberSchemeRoles(serverUrl, 'channel', 'other', {isSchemeUser: true, isSchemeAdmin: true}),
  },
])('a $name is no failure because of what is asked after it', async ({make}) => {
  const app = await signedInServer({
    prepare: (server) => Object.assign(server.user('alice'), {roles: 'system_user system_admin'}),
    posts: [aPost({user_id: 'other'})],
  });
  app.server.answerByProxy(404, /GET/);
  expect(await make(app)).not.toHaveProperty('error');
});

test('a deletion whose first answer is lost is no failure', async () => {
  const post = aPost({user_id: 'user'});
  const {serverUrl, server, database} = await connectedServer({posts: [post]});
  for (const remove of [
    () => deletePost(serverUrl, post),
    () => removeMemberFromChannel(serverUrl, 'channel', 'bob'),
  ]) {
    server.loseAnswer('DELETE', {times: 1});
    expect(await remove()).not.toHaveProperty('error');
  }
  expect(await getPostById(database, post.id)).toBeUndefined();
});

test.each([
  {name: 'goes', fate: 'loseAnswer', typed: [], left: undefined},
  {name: 'goes when a full device could not store the answer', fate: 'fill', typed: [], left: undefined},
  {name: 'leaves what was added to it', fate: 'loseAnswer', typed: ['later, and more'], left: ', and more'},
  {name: 'stays when it is another by now', fate: 'loseAnswer', typed: ['', 'laterally'], left: 'laterally'},
  {name: 'stays when it was not scheduled', fate: 'drop', typed: [], left: 'later'},
] as const)('the draft of an unanswered scheduled post $name', async ({fate, typed, left}) => {
  const {serverUrl, database, server} = await connectedServer();
  const place = {serverUrl, channelId: 'channel', rootId: ''};
  const type = (text: string) => updateDraftMessage(serverUrl, 'channel', '', text);
  await type('later');
  if (fate !== 'fill') {
    server[fate](/POST .*schedule$/, {times: 1});
  }
  const post = {channel_id: 'channel', message: 'later', scheduled_at: Date.now() + DAY};
  disk.setFull(fate === 'fill');
  await scheduleDraft(place, post, {message: 'later', files: [], metadata: null});
  disk.setFull(false);
  for (const text of typed) {
    await type(text);
  }
  await fetchScheduledPosts(serverUrl, 'team');
  expect((await getDraft(database, 'channel'))?.message).toBe(left);
});

test.each([
  {name: 'sent', next: (serverUrl: string) => sendNow(serverUrl)},
  {name: 'sent after a restart', next: (serverUrl: string) => [forgetServer(serverUrl), sendNow(serverUrl)][1]},
  {name: 'deleted', next: (serverUrl: string) => removeDraft(serverUrl, 'channel')},
  {name: 'replaced', next: (serverUrl: string) => updateDraftMessage(serverUrl, 'channel', '', 'sooner')},
])('a message whose scheduling was told as failed does not go out later once it is $name', async ({next}) => {
  const {serverUrl, server} = await connectedServer();
  server.loseAnswer(/POST .*schedule$/, {times: 1});
  await scheduleLater(serverUrl);
  await next(serverUrl);
  await fetchScheduledPosts(serverUrl, 'team');
  expect(server.state.scheduledPosts.all()).toEqual([]);
});

/** Schedules the draft "later" for tomorrow. */
async function scheduleLater(serverUrl: string) {
  await updateDraftMessage(serverUrl, 'channel', '', 'later');
  const post = {channel_id: 'channel', root_id: '', message: 'later', scheduled_at: Date.now() + DAY};
  return scheduleDraft({serverUrl, channelId: 'channel', rootId: ''}, post, {
    message: 'later',
    files: [],
    metadata: null,
  });
}

function sendNow(serverUrl: string) {
  const place = {serverUrl, channelId: 'channel', rootId: ''};
  return createPost(serverUrl, {channel_id: 'channel', root_id: '', message: 'later, or now'}, [], {place, files: []});
}

test('an event that shows the scheduled message removes its draft, which nobody can then delete as a duplicate', async () => {
  const {serverUrl, server, database, handled} = await connectedServer();
  server.loseAnswer(/POST .*schedule$/, {times: 1});
  await scheduleLater(serverUrl);
  server.emit('scheduled_post_created', {scheduledPost: JSON.stringify(server.state.scheduledPosts.all()[0])});
  await handled();
  expect(await getDraft(database, 'channel')).toBeUndefined();
  await fetchScheduledPosts(serverUrl, 'team');
  expect(server.state.scheduledPosts.all()).toHaveLength(1);
});

test('a message that an event has shown as scheduled is no failure when the answer never comes', async () => {
  const {serverUrl, server, database, handled} = await connectedServer();
  server.delayAnswer(/POST .*schedule$/);
  stopClock();
  const scheduling = scheduleLater(serverUrl);
  await eventually(() => expect(server.state.scheduledPosts.all()).toHaveLength(1));
  server.emit('scheduled_post_created', {scheduledPost: JSON.stringify(server.state.scheduledPosts.all()[0])});
  await handled();
  await jest.advanceTimersByTimeAsync(MINUTE);
  expect(await scheduling).not.toHaveProperty('error');
  expect(await getDraft(database, 'channel')).toBeUndefined();
});

test('a scheduled message stays although the device could note nothing and the app has ended', async () => {
  const {serverUrl, server, database} = await connectedServer();
  server.loseAnswer(/POST .*schedule$/, {times: 1});
  await scheduleLater(serverUrl);
  // Each write that follows may be the one that fails.
  for (let after = 0; after < 6; after++) {
    disk.setFull(true, {after});
    await fetchScheduledPosts(serverUrl, 'team');
    forgetServer(serverUrl);
  }
  disk.setFull(false);
  await fetchScheduledPosts(serverUrl, 'team');
  expect(server.state.scheduledPosts.all()).toHaveLength(1);
  expect(await getDraft(database, 'channel')).toBeUndefined();
});

test('a scheduled message stays when another device has sent one that begins alike', async () => {
  const {serverUrl, server} = await connectedServer();
  server.loseAnswer(/POST .*schedule$/, {times: 1});
  await scheduleLater(serverUrl);
  server.as('alice').post('channel', 'later this week');
  await fetchPostsForChannel(serverUrl, 'channel');
  await fetchScheduledPosts(serverUrl, 'team');
  expect(server.state.scheduledPosts.all()).toHaveLength(1);
});

describe('a scheduled post that is taken off the schedule to be sent now', () => {
  async function claimOne({lostAnswers = Infinity, sendAtOnce = false}) {
    const app = await connectedServer();
    const {serverUrl, database, server} = app;
    await createScheduledPost(serverUrl, {channel_id: 'channel', message: 'later', scheduled_at: Date.now() + DAY});
    const [post] = await queryScheduledPost(database, 'channel').fetch();
    if (sendAtOnce) {
      await post.update((row) => {
        row.scheduledAt = Date.now();
      });
      server.addPost({channel_id: 'channel', message: 'later', create_at: Date.now() + 1});
    }
    const lift = server.loseAnswer('DELETE', {times: lostAnswers});
    const claimed = await claimScheduledPost(serverUrl, post, {message: 'later', files: [], metadata: null});
    lift();
    return {...app, claimed};
  }

  test('may go when a first answer is lost, but not if the server has sent it', async () => {
    expect((await claimOne({lostAnswers: 1})).claimed).not.toHaveProperty('error');
    expect((await claimOne({lostAnswers: 1, sendAtOnce: true})).claimed).toHaveProperty('error');
  });

  test.each([
    {name: 'no answer comes', lostAnswers: Infinity},
    {name: 'the app ends before the message is stored', lostAnswers: 0},
  ])('becomes a draft with the next synchronisation when $name', async ({lostAnswers}) => {
    const {serverUrl, database} = await claimOne({lostAnswers});
    // As after a restart.
    forgetServer(serverUrl);
    await Promise.all([fetchScheduledPosts(serverUrl, 'team'), fetchScheduledPosts(serverUrl, 'team')]);
    expect(await queryScheduledPost(database, 'channel').fetchCount()).toBe(0);
    expect(await getDraft(database, 'channel')).toMatchObject({message: 'later'});
  });

  test('holds up no synchronisation when its channel refuses the user by then', async () => {
    const {serverUrl, database, server} = await claimOne({sendAtOnce: true});
    server.answerWith(403, 'channels/channel/posts');
    expect(await fetchScheduledPosts(serverUrl, 'team')).not.toHaveProperty('error');
    expect(await getClaimedScheduledPosts(database)).toEqual([]);
  });

  test('becomes no draft when it stayed on the schedule, and went out at an earlier time to which it was moved', async () => {
    const {serverUrl, database, server} = await connectedServer();
    await createScheduledPost(serverUrl, {channel_id: 'channel', message: 'later', scheduled_at: Date.now() + DAY});
    const [post] = await queryScheduledPost(database, 'channel').fetch();
    const restore = server.drop('DELETE');
    await claimScheduledPost(serverUrl, post, {message: 'later', files: [], metadata: null});
    restore();
    stopClock();
    await updateScheduledPost(serverUrl, post, Date.now() + SECOND);
    jest.advanceTimersByTime(SECOND);
    sendDuePosts(server.state);
    await fetchScheduledPosts(serverUrl, 'team');
    expect(await queryScheduledPost(database, 'channel').fetchCount()).toBe(0);
    expect(await getDraft(database, 'channel')).toBeUndefined();
  });
});

test.each([
  {name: 'made, and is asked for again', fate: 'loseAnswer', days: 1, text: 'later'},
  {name: 'made, and is asked for at another time', fate: 'loseAnswer', days: 2, text: 'later'},
  {name: 'made, and is asked for with more text', fate: 'loseAnswer', days: 1, text: 'later on'},
  {name: 'never made', fate: 'drop', days: 1, text: 'later'},
] as const)('an unanswered scheduled post is there once when it was $name', async ({fate, days, text}) => {
  const {serverUrl, database, server} = await connectedServer();
  const now = Date.now();
  const schedule = async (message: string, count: number) => {
    await updateDraftMessage(serverUrl, 'channel', '', message);
    const post = {channel_id: 'channel', message, scheduled_at: now + count * DAY};
    return scheduleDraft({serverUrl, channelId: 'channel', rootId: ''}, post, {message, files: [], metadata: null});
  };
  const scheduled = () =>
    server.state.scheduledPosts.all().map(({message, scheduled_at}) => [message, (scheduled_at - now) / DAY]);
  const lift = server[fate](/POST .*schedule$/);
  await schedule('later', 1);
  lift();

  expect(await schedule(text, days)).not.toHaveProperty('error');
  expect(scheduled()).toEqual([[text, days]]);
  expect(await getDraft(database, 'channel')).toBeUndefined();
  await schedule(text, 3);
  expect(scheduled()).toEqual([
    [text, days],
    [text, 3],
  ]);
});

test('a message that was scheduled without an answer leaves its draft although another time is refused', async () => {
  const {serverUrl, database, server} = await connectedServer();
  await updateDraftMessage(serverUrl, 'channel', '', 'later');
  const draft = {message: 'later', files: [], metadata: null};
  server.loseAnswer(/POST .*schedule$/, {times: 1});
  server.answerWith(400, /PUT .*schedule/);
  for (const days of [1, 2]) {
    const post = {channel_id: 'channel', message: 'later', scheduled_at: Date.now() + days * DAY};
    expect(await scheduleDraft({serverUrl, channelId: 'channel', rootId: ''}, post, draft)).toHaveProperty('error');
  }
  await fetchScheduledPosts(serverUrl, 'team');
  expect(server.state.scheduledPosts.all()).toHaveLength(1);
  expect(await getDraft(database, 'channel')).toBeUndefined();
});

test('a draft that moves into a new thread while it is scheduled is removed there', async () => {
  const {serverUrl, database, server} = await connectedServer();
  const place = {serverUrl, channelId: 'channel', rootId: ''};
  await updateDraftMessage(serverUrl, 'channel', '', 'later');
  const release = server.stall(/POST .*schedule$/);
  const post = {channel_id: 'channel', message: 'later', scheduled_at: Date.now() + DAY};
  const scheduling = scheduleDraft(place, post, {message: 'later', files: [], metadata: null});
  await eventually(() => expect(server.requests).toContainEqual(expect.stringMatching(/schedule$/)));
  await moveDraftToThread(place, 'root');
  release();
  expect(await scheduling).not.toHaveProperty('error');
  expect(await getDraft(database, 'channel', 'root')).toBeUndefined();
});
