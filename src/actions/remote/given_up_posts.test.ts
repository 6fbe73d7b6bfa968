import {togglePermission} from '@chat_server/state/administration';
import {eventually} from '@test/eventually';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {handleNewPostEvent} from '@/actions/websocket/post';
import {queryShownPosts} from '@/database/queries/shown_posts';
import {getGivenUpPosts} from '@/database/queries/system';
import {SnackBarStore} from '@/managers/snack_bar';
import {control as disk} from '@/platform/sqlite/driver.sim';

import {deleteFailedPost} from './given_up_posts';
import {createPost, retryFailedPost} from './post_create';
import {handleReconnect} from './sync/reconnect';

const SEND = /^POST \/api\/v4\/posts$/;

const shown = ({database}: SignedInServer) =>
  queryShownPosts(database, 'channel', {anchor: Date.now(), depth: 10}).fetch();

/** What tells the app that the message has arrived. */
const NEWS = {
  answer: () => undefined,
  event: ({server, serverUrl}: SignedInServer) => {
    const [post] = server.state.posts.all();
    return handleNewPostEvent(serverUrl, {event: 'posted', data: {post: JSON.stringify(post)}} as never);
  },
  'next synchronisation': ({serverUrl}: SignedInServer) => handleReconnect(serverUrl),
};

test.each([
  {way: 'was there right before the press', arrived: true, news: 'answer'},
  {way: 'was on its way', arrived: false, news: 'answer'},
  {way: 'was on its way', arrived: false, news: 'event'},
  {way: 'was on its way', arrived: false, news: 'next synchronisation'},
] as const)('what is deleted as unsent and $way goes for all, by the $news', async ({arrived, news}) => {
  const app = await signedInServer();
  const {server, serverUrl} = app;
  const release = news === 'answer' ? server.stall(SEND) : server.loseAnswer(SEND);
  const sending = createPost(serverUrl, {channel_id: 'channel', root_id: '', message: 'hi'});
  await server.waitForRequest(SEND);
  const [copy] = await shown(app);
  if (arrived) {
    release?.();
    await sending;
  }
  await deleteFailedPost(serverUrl, copy);
  release?.();
  await sending;
  await NEWS[news](app);
  await eventually(() => expect(server.state.posts.all().map(({delete_at}) => Boolean(delete_at))).toEqual([true]));
  await eventually(async () => expect(await shown(app)).toEqual([]));
});

test.each(['always_on', 'disabled'])('what was answered by then stays (threads: %s)', async (CollapsedThreads) => {
  const app = await signedInServer({config: {CollapsedThreads}});
  const {server, serverUrl, database} = app;
  server.loseAnswer(SEND, {times: 1});
  await createPost(serverUrl, {channel_id: 'channel', root_id: '', message: 'hi'});
  await deleteFailedPost(serverUrl, (await shown(app))[0]);
  const [post] = server.state.posts.all();
  server.as('bob').reply(post.id, 'hello');
  await handleReconnect(serverUrl);
  await eventually(async () => expect(await getGivenUpPosts(database)).toEqual([]));
  expect(post.delete_at).toBe(0);
});

test('whoever may not delete messages is told so once', async () => {
  const app = await signedInServer();
  const {server, serverUrl} = app;
  togglePermission(server.state, 'channel_user', 'delete_post');
  const release = server.delayAnswer(SEND, {times: 1});
  const sending = createPost(serverUrl, {channel_id: 'channel', root_id: '', message: 'hi'});
  await server.waitForRequest(SEND);
  await deleteFailedPost(serverUrl, (await shown(app))[0]);
  release();
  await sending;
  expect(SnackBarStore.get()).toHaveProperty('error');
  await createPost(serverUrl, {channel_id: 'channel', root_id: '', message: 'next'});
  expect(server.requests.filter((request) => request.startsWith('DELETE'))).toHaveLength(1);
});

test.each([0, 1])(
  'what a full device cannot delete stays, and can still be sent (%i writes succeed)',
  async (after) => {
    const app = await signedInServer();
    const {server, serverUrl} = app;
    server.answerWith(500, SEND, {times: 1});
    await createPost(serverUrl, {channel_id: 'channel', root_id: '', message: 'hi'});
    disk.setFull(true, {after});
    await deleteFailedPost(serverUrl, (await shown(app))[0]);
    expect(SnackBarStore.get()).toHaveProperty('error');
    disk.setFull(false);
    await retryFailedPost(serverUrl, (await shown(app))[0]);
    expect(server.state.posts.all()).toMatchObject([{message: 'hi', delete_at: 0}]);
  },
);
