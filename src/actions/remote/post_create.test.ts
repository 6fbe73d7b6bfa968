import type {ChatServer} from '@chat_server/server';
import {stopClock} from '@test/clock';
import {eventually} from '@test/eventually';
import {aPost} from '@test/fixtures';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {updateDraftMessage} from '@/actions/local/draft';
import {removePost} from '@/actions/local/post';
import {handlePostDeleted} from '@/actions/websocket/post';
import {HOUR, SECOND} from '@/constants/durations';
import {ServerErrors} from '@/constants/server_errors';
import {getMyChannel} from '@/database/queries/channel';
import {getDraft} from '@/database/queries/draft';
import {queryPostsById} from '@/database/queries/post';
import {queryShownPosts} from '@/database/queries/shown_posts';
import {getRecentReactions} from '@/database/queries/system';
import {getThreadById} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {beginReading} from '@/managers/reading';
import {dismissSnackBar, SnackBarStore} from '@/managers/snack_bar';
import {control as announcer} from '@/platform/announcer/driver.sim';
import {files} from '@/platform/files';
import {control as disk} from '@/platform/sqlite/driver.sim';
import {keepPickedFiles} from '@/utils/file/picked';
import {isPostFailed, isPostPendingOrFailed} from '@/utils/post';

import {fetchPosts, fetchPostsForChannel} from './post';
import {createPost, retryFailedPost} from './post_create';

const SEND = /^POST \/api\/v4\/posts$/;
const UPLOAD = /^POST \/api\/v4\/files/;
const MESSAGE = {channel_id: 'channel', root_id: '', message: 'hi'};
const KEPT = {message: 'hi', metadata: {isThreadDeleted: true}};
const COLLAPSED = {CollapsedThreads: 'always_on'};
const DELETION_OF_ROOT = {event: 'post_deleted', data: {post: JSON.stringify(aPost({id: 'root'}))}} as never;

const listed = (database: Database) => queryShownPosts(database, 'channel', {anchor: Date.now(), depth: 100}).fetch();

/** What the channel shows, oldest first. */
async function shown({database}: SignedInServer) {
  return (await listed(database)).reverse().map((post) => {
    const state = isPostFailed(post) ? ' (failed)' : ' (pending)';
    return post.message + (isPostPendingOrFailed(post) ? state : '');
  });
}

beforeEach(dismissSnackBar);

const sendsTo = ({server}: SignedInServer) => server.requests.filter((line) => SEND.test(line)).length;
const newest = async ({database}: SignedInServer) => (await listed(database))[0];

test('a message shows with its files before the server has answered, and once afterwards', async () => {
  const app = await signedInServer();
  const {server, serverUrl, database} = app;
  const file = server.addFile('notes.txt', 'text');
  const release = server.stall(SEND);

  const sending = createPost(serverUrl, {...MESSAGE, message: 'hi :tada: :nothing:'}, [file]);
  await server.waitForRequest(SEND);
  expect(await shown(app)).toEqual(['hi :tada: :nothing: (pending)']);
  expect(await (await newest(app)).files.fetchIds()).toEqual([file.id]);
  expect(await getRecentReactions(database)).toEqual(['tada']);

  release();
  const result = await sending;
  const post = await newest(app);
  expect(result).toMatchObject({data: true, post: {id: post.id, file_ids: [file.id]}});
  expect(await shown(app)).toEqual(['hi :tada: :nothing:']);
  expect(await post.files.fetchIds()).toEqual([file.id]);
  expect((await getMyChannel(database, 'channel'))?.lastPostAt).toBe(post.createAt);
});

test('a draft is removed as its message appears', async () => {
  const {server, serverUrl, database} = await signedInServer();
  await updateDraftMessage(serverUrl, 'channel', '', 'hi');
  const release = server.stall(SEND);
  const sending = createPost(serverUrl, MESSAGE, [], {place: {serverUrl, channelId: 'channel', rootId: ''}, files: []});
  await server.waitForRequest(SEND);
  expect(await getDraft(database, 'channel')).toBeUndefined();
  release();
  await sending;
});

test('a message whose upload fails keeps its files, and the retry uploads what is missing', async () => {
  const app = await signedInServer();
  const {server, serverUrl} = app;
  const notes = ['one.txt', 'two.txt', 'three.txt'].map((fileName) => ({uri: `/picked/${fileName}`, fileName}));
  await Promise.all(notes.map(({uri, fileName}) => files.writeText(uri, fileName)));
  const kept = await keepPickedFiles(serverUrl, notes);
  let uploads = 0;
  server.answerWith(500, ({path}) => path === '/api/v4/files' && ++uploads === 2);
  expect(await createPost(serverUrl, MESSAGE, kept)).toEqual({data: true});
  expect(await shown(app)).toEqual(['hi (failed)']);

  expect(await retryFailedPost(serverUrl, await newest(app))).toEqual({});
  expect(await shown(app)).toEqual(['hi']);
  const posted = await (await newest(app)).files.fetch();
  const onServer = server.state.files.all().map(({info, bytes}) => [info.id, info.name, bytes.toString()]);
  expect(onServer).toEqual(posted.map(({id, name}) => [id, name, name]));
  expect(posted.map(({name}) => name)).toEqual(['one.txt', 'two.txt', 'three.txt']);
});

test('a message whose file takes long to upload does not count as failed, and is not sent once it is deleted', async () => {
  const app = await signedInServer();
  const {server, serverUrl} = app;
  await files.writeText('/picked/notes.txt', 'text');
  const kept = await keepPickedFiles(serverUrl, [{uri: '/picked/notes.txt', fileName: 'notes.txt'}]);
  const release = server.stall(UPLOAD);
  stopClock();
  const sending = createPost(serverUrl, MESSAGE, kept);
  await server.waitForRequest(UPLOAD);
  await jest.advanceTimersByTimeAsync(30_000);
  await eventually(async () => expect(await shown(app)).toEqual(['hi (pending)']));
  await removePost(serverUrl, await newest(app));
  release();
  await sending;
  expect(sendsTo(app)).toBe(0);
});

test.each([
  {name: 'an error of the server', status: 500, after: ['hi (failed)']},
  {name: 'the sign-in page of a network', status: 200, body: '<html>', after: ['hi (failed)']},
  {name: 'an ended session', status: 401, after: ['hi (failed)']},
  {name: 'a deleted root', status: 400, id: ServerErrors.DELETED_ROOT_POST_ERROR, after: []},
  {name: 'a read-only channel', status: 403, id: ServerErrors.TOWN_SQUARE_READ_ONLY_ERROR, after: []},
  {name: 'a plugin’s veto', status: 400, id: ServerErrors.PLUGIN_DISMISSED_POST_ERROR, after: []},
])('a send that meets $name is not told as sent', async ({status, id, body, after}) => {
  const app = await signedInServer();
  announcer.reset();
  beginReading(app.serverUrl, 'channel');
  app.server.answerWith(status, SEND, {id, body});
  expect(await createPost(app.serverUrl, MESSAGE)).toEqual({data: true});
  expect(await shown(app)).toEqual(after);
  expect(sendsTo(app)).toBe(1);
  await eventually(() => expect(announcer.spoken()).toEqual(after.length > 0 ? ['Message not sent: hi'] : []));
});

test.each([
  {name: 'alone', written: ''},
  {name: 'in front of what was written since', written: 'and'},
])('a refused message comes back $name, with what was chosen for it', async ({written}) => {
  const {server, serverUrl, database} = await signedInServer();
  server.answerWith(403, SEND, {id: ServerErrors.TOWN_SQUARE_READ_ONLY_ERROR});
  if (written) {
    await updateDraftMessage(serverUrl, 'channel', '', written);
  }
  const priority = {priority: 'urgent' as const, requested_ack: true, persistent_notifications: true};
  await createPost(serverUrl, {...MESSAGE, type: 'burn_on_read', metadata: {priority}});
  const chosen = {priority, borConfig: {enabled: true, borDurationSeconds: 600}};
  expect(await getDraft(database, 'channel', '')).toMatchObject({type: 'burn_on_read', metadata: chosen});
});

test.each([
  {who: 'has left the channel', rootId: '', open: 'other', heard: []},
  {who: 'has left the thread', rootId: 'root', open: 'channel', heard: []},
  {who: 'leaves right then', rootId: '', open: 'channel', heard: ['Message not sent: bye']},
])('an author who $who sees that a message was not sent', async ({rootId, open, heard}) => {
  const {server, serverUrl} = await signedInServer({posts: [aPost({id: 'root'})]});
  announcer.reset();
  // The notice of an earlier test can come a second late, and replaces the one on screen.
  const notices: unknown[] = [];
  SnackBarStore.observe().subscribe((notice) => notices.push(notice?.customMessage));
  const leave = beginReading(serverUrl, open);
  server.answerWith(500, SEND);
  await createPost(serverUrl, {...MESSAGE, root_id: rootId, message: 'bye'});
  await eventually(() => expect(announcer.spoken()).toEqual(heard));
  leave();
  await eventually(() => expect(notices).toContain('Message not sent: bye'));
});

test.each([
  {who: 'sees the message', open: 'channel', refused: SEND},
  {who: 'is elsewhere', open: 'other', refused: SEND},
  {who: 'has shared a file', open: 'channel', refused: UPLOAD},
])('an author who $who and would try again in vain is told why, once', async ({open, refused}) => {
  const {server, serverUrl} = await signedInServer();
  await files.writeText('/picked/notes.txt', '4111');
  const kept = await keepPickedFiles(serverUrl, [{uri: '/picked/notes.txt', fileName: 'notes.txt'}]);
  announcer.reset();
  const notices: unknown[] = [];
  SnackBarStore.observe().subscribe((notice) => notice && notices.push(notice.customMessage));
  beginReading(serverUrl, open);
  server.answerWith(400, refused, {message: 'It holds a card number.'});
  await createPost(serverUrl, {...MESSAGE, message: 'No: 4111'}, kept);
  await eventually(() => expect(notices.slice(-1)).toEqual(['Message not sent: It holds a card number.']));
  // A screen reader reads the notice by itself.
  expect(announcer.spoken()).toEqual([]);
});

test.each<{name: string; hinder: (server: ChatServer) => unknown}>([
  {name: 'is one too many for the server', hinder: (server) => server.answerWith(429, SEND, {times: 1})},
  {
    name: 'is held up on its way',
    hinder: (server) => setTimeout(server.stall(SEND, {times: 1}), SECOND),
  },
])('messages arrive in the order in which they were sent, though the first $name', async ({hinder}) => {
  const {server, serverUrl} = await signedInServer();
  hinder(server);
  const messages = ['Are you there?', 'I am late'];
  await Promise.all(messages.map((message) => createPost(serverUrl, {...MESSAGE, message})));
  expect(server.state.posts.all().map(({message}) => message)).toEqual(messages);
});

test('a message that waits behind others is no failed one, and is not sent once it is deleted', async () => {
  const app = await signedInServer();
  const {server, serverUrl} = app;
  const release = server.stall(SEND);
  stopClock();
  const messages = ['first', 'second', 'third', 'fourth'];
  const sending = messages.map((message) => createPost(serverUrl, {...MESSAGE, message}));
  await server.waitForRequest(SEND);
  await jest.advanceTimersByTimeAsync(12_000);
  await eventually(async () => expect((await shown(app)).slice(2)).toEqual(['third (pending)', 'fourth (pending)']));
  await removePost(serverUrl, await newest(app));
  release();
  await jest.advanceTimersByTimeAsync(1000);
  await Promise.all(sending);
  expect(server.state.posts.all().map(({message}) => message)).toEqual(['first', 'second', 'third']);
});

test('a message that cannot be stored is not sent, and the caller learns of it', async () => {
  const app = await signedInServer();
  disk.failNextWrite();
  expect(await createPost(app.serverUrl, MESSAGE)).toHaveProperty('error');
  expect(await shown(app)).toEqual([]);
  expect(app.server.requests).toEqual([]);
});

test('a message that the server took is told as sent although its answer cannot be stored', async () => {
  const app = await signedInServer();
  const release = app.server.stall(SEND);
  const sending = createPost(app.serverUrl, MESSAGE);
  await app.server.waitForRequest(SEND);
  disk.failNextWrite();
  release();
  expect(await sending).toMatchObject({data: true, post: {message: 'hi'}});
});

test('messages of the same millisecond are all sent', async () => {
  const app = await signedInServer();
  const messages = Array.from({length: 20}, (_, number) => `m${number}`);
  const frozen = jest.spyOn(Date, 'now').mockReturnValue(Date.now());
  await Promise.all(messages.map((message) => createPost(app.serverUrl, {...MESSAGE, message})));
  frozen.mockRestore();
  expect((await shown(app)).sort()).toEqual(messages.sort());
});

test.each([-HOUR, HOUR])(
  'a message that cannot be sent shows last, with a clock that is wrong by %d',
  async (error) => {
    const app = await signedInServer({posts: [aPost({id: 'seen', message: 'seen', create_at: Date.now()})]});
    const realNow = Date.now.bind(Date);
    jest.spyOn(Date, 'now').mockImplementation(() => realNow() + error);
    app.server.drop(SEND);
    await createPost(app.serverUrl, MESSAGE);
    expect(await shown(app)).toEqual(['seen', 'hi (failed)']);
    jest.restoreAllMocks();
  },
);

test('a pending id is refused while its message is on its way, and taken again once that has failed', async () => {
  const app = await signedInServer();
  const post = {...MESSAGE, pending_post_id: 'user:1'};
  app.server.drop(SEND, {times: 1});
  const results = await Promise.all([createPost(app.serverUrl, post), createPost(app.serverUrl, post)]);
  expect(results).toEqual([{data: true}, {data: false}]);
  expect(await createPost(app.serverUrl, post)).toHaveProperty('post');
  expect(await shown(app)).toEqual(['hi']);
});

test('a failure does not bring back a copy that the server’s post has replaced', async () => {
  const app = await signedInServer();
  const {server, serverUrl, client} = app;
  const createOnServer = client.createPost.bind(client);
  server.loseAnswer(SEND);
  jest
    .spyOn(client, 'createPost')
    .mockImplementation((post) => createOnServer(post).finally(() => fetchPostsForChannel(serverUrl, 'channel')));
  await createPost(serverUrl, MESSAGE);
  expect(await shown(app)).toEqual(['hi']);
});

test('while threads are collapsed, a reply counts in its thread and leaves the channel’s time alone', async () => {
  const {serverUrl, database} = await signedInServer({config: COLLAPSED, posts: [aPost({id: 'root'})]});
  const before = (await getMyChannel(database, 'channel'))?.lastPostAt;
  await createPost(serverUrl, {...MESSAGE, root_id: 'root'});
  const thread = await getThreadById(database, 'root');
  expect([thread?.replyCount, thread?.isFollowing]).toEqual([1, true]);
  expect((await getMyChannel(database, 'channel'))?.lastPostAt).toBe(before);
});

test.each([
  {name: 'message', rootId: ''},
  {name: 'reply', rootId: 'root'},
])('replies that overtake the answer to a $name stay counted', async ({rootId}) => {
  const {client, serverUrl, database, operator} = await signedInServer({
    config: COLLAPSED,
    posts: [aPost({id: 'root'})],
  });
  const createOnServer = client.createPost.bind(client);
  jest.spyOn(client, 'createPost').mockImplementation(async (post) => {
    const sent = await createOnServer(post);
    const thread = {id: rootId || sent.id, reply_count: 5, participants: []};
    await operator.handleThreads({threads: [thread], prepareRecordsOnly: false});
    return sent;
  });
  const sent = await createPost(serverUrl, {...MESSAGE, root_id: rootId});
  const threadId = rootId || ('post' in sent && sent.post?.id) || '';
  expect((await getThreadById(database, threadId))?.replyCount).toBe(5);
});

describe('retryFailedPost', () => {
  test.each([
    {name: 'never arrived', fault: 'drop', rootId: '', sends: 2},
    {name: 'arrived without an answer', fault: 'loseAnswer', rootId: '', sends: 1},
    {name: 'arrived in a thread without an answer', fault: 'loseAnswer', rootId: 'root', sends: 1},
    {name: 'arrived at a server that keeps no pending ids', fault: 'loseAnswer', rootId: '', sends: 1},
  ] as const)('leaves one message when the first one $name', async ({name, fault, rootId, sends}) => {
    const app = await signedInServer({config: COLLAPSED, posts: [aPost({id: 'root', message: 'root'})]});
    app.server.state.keepsPendingIds = !name.includes('no pending ids');
    app.server[fault](SEND, {times: 1});
    await createPost(app.serverUrl, {...MESSAGE, root_id: rootId});
    const copy = await newest(app);
    expect(isPostFailed(copy)).toBe(true);

    const twoPresses = [retryFailedPost(app.serverUrl, copy), retryFailedPost(app.serverUrl, copy)];
    expect(await Promise.all(twoPresses)).toEqual([{}, {}]);
    const stored = await app.database.table('Post').where({message: 'hi'}).fetch();
    expect(stored.map(isPostPendingOrFailed)).toEqual([false]);
    expect(sendsTo(app)).toBe(sends);
  });

  test.each([
    {name: 'was sent just before', by: 'user', ago: 0, isStored: true},
    {name: 'is an hour old', by: 'user', ago: HOUR, isStored: false},
    {name: 'is somebody else’s', by: 'other', ago: 0, isStored: false},
    {name: 'carries another photo', by: 'user', ago: 0, isStored: false, photo: 'other.png'},
  ])('does not take a like message that $name for the one that failed', async ({by, ago, isStored, photo}) => {
    const app = await signedInServer();
    const file_ids = photo ? [app.server.addFile(photo, 'picture').id] : [];
    app.server.addPost({channel_id: 'channel', user_id: by, message: 'hi', create_at: Date.now() - ago, file_ids});
    if (isStored) {
      await fetchPosts(app.serverUrl, 'channel');
    }
    app.server.drop(SEND, {times: 1});
    await createPost(app.serverUrl, {...MESSAGE, pending_post_id: 'user:1'});
    await fetchPosts(app.serverUrl, 'channel');
    expect(await queryPostsById(app.database, ['user:1']).fetchCount()).toBe(1);
  });

  test('waits for a slow first send instead of sending beside it', async () => {
    const app = await signedInServer();
    const release = app.server.stall(SEND, {times: 1});
    const sending = createPost(app.serverUrl, MESSAGE);
    await app.server.waitForRequest(SEND);
    const retrying = retryFailedPost(app.serverUrl, await newest(app));
    setTimeout(release, 100);
    await Promise.all([sending, retrying]);
    expect(await shown(app)).toEqual(['hi']);
    expect(sendsTo(app)).toBe(1);
  });

  test('waits 20 seconds at most for a first send over a connection that has died without a word', async () => {
    const app = await signedInServer();
    stopClock();
    app.server.stall(SEND, {times: 1});
    const sending = createPost(app.serverUrl, MESSAGE);
    await app.server.waitForRequest(SEND);
    const retrying = retryFailedPost(app.serverUrl, await newest(app));
    await jest.advanceTimersByTimeAsync(20_000);
    await Promise.all([sending, retrying]);
    expect(await shown(app)).toEqual(['hi']);
  });

  test.each([
    {name: 'the server cannot say whether it has the message', match: /GET/, sends: 1},
    {name: 'the send fails again', match: SEND, sends: 2},
  ])('keeps the message as failed when $name', async ({match, sends}) => {
    const app = await signedInServer();
    app.server.drop(SEND, {times: 1});
    await createPost(app.serverUrl, MESSAGE);
    app.server.answerWith(400, match);
    expect(await retryFailedPost(app.serverUrl, await newest(app))).toHaveProperty('error');
    expect(await shown(app)).toEqual(['hi (failed)']);
    expect(sendsTo(app)).toBe(sends);
  });

  test('removes a reply whose thread has been deleted, and keeps its text', async () => {
    const app = await signedInServer({posts: [aPost({id: 'root'})]});
    app.server.drop(SEND, {times: 1});
    await createPost(app.serverUrl, {...MESSAGE, root_id: 'root'});
    const copy = await newest(app);
    app.server.as('alice').delete('root');
    expect(await retryFailedPost(app.serverUrl, copy)).toHaveProperty('error');
    expect(await queryPostsById(app.database, [copy.id]).fetchCount()).toBe(0);
    expect(await getDraft(app.database, 'channel', 'root')).toMatchObject(KEPT);
  });
});

test.each([
  {name: 'while the device was away', learn: (app: SignedInServer) => fetchPostsForChannel(app.serverUrl, 'channel')},
  {
    name: 'by an event',
    learn: ({serverUrl}: SignedInServer) => handlePostDeleted(serverUrl, DELETION_OF_ROOT),
  },
])('replies that could not be sent become one draft when their thread is deleted $name', async ({learn}) => {
  const app = await signedInServer({posts: [aPost({id: 'root'})]});
  const {server, serverUrl, database} = app;
  const file = server.addFile('notes.txt', 'text');
  server.drop(SEND, {times: 2});
  await createPost(serverUrl, {...MESSAGE, root_id: 'root'}, [file]);
  await createPost(serverUrl, {...MESSAGE, root_id: 'root', message: 'you'});
  await updateDraftMessage(serverUrl, 'channel', 'root', 'there');
  server.as('alice').delete('root');
  await learn(app);

  const kept = {...KEPT, message: 'hi\nyou\nthere', files: [{id: file.id}]};
  expect(await getDraft(database, 'channel', 'root')).toMatchObject(kept);
  expect(await database.table('Post').where({rootId: 'root'}).fetchCount()).toBe(0);
  await updateDraftMessage(serverUrl, 'channel', 'root', 'there');
  await updateDraftMessage(serverUrl, 'channel', 'root', '');
  expect(await getDraft(database, 'channel', 'root')).toMatchObject(kept);
  await updateDraftMessage(serverUrl, 'channel', 'root', 'there!', [], 'there');
  expect(await getDraft(database, 'channel', 'root')).toMatchObject({...kept, message: 'hi\nyou\nthere!'});
});

test('a reply that is sent while the deletion of its thread arrives is kept as a draft', async () => {
  const {server, serverUrl, database} = await signedInServer({posts: [aPost({id: 'root'})]});
  server.as('alice').delete('root');
  await handlePostDeleted(serverUrl, DELETION_OF_ROOT);
  await createPost(serverUrl, {...MESSAGE, root_id: 'root'}, [server.addFile('notes.txt', 'text')]);
  expect(await getDraft(database, 'channel', 'root')).toMatchObject({...KEPT, files: [{name: 'notes.txt'}]});
});

test('a reply stays as failed when the server could not read its thread', async () => {
  const app = await signedInServer({posts: [aPost({id: 'root', create_at: 1})]});
  app.server.answerWith(400, SEND, {id: ServerErrors.DELETED_ROOT_POST_ERROR});
  await createPost(app.serverUrl, {...MESSAGE, root_id: 'root'});
  expect(await shown(app)).toContain('hi (failed)');
});
