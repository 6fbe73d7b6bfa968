import {stopClock} from '@test/clock';
import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {aFile, aPost} from '@test/fixtures';

import {markChannelAsUnread, markChannelAsViewed} from '@/actions/local/channel_unread';
import {createPost} from '@/actions/remote/post_create';
import {QX_TABLES} from '@/constants/database';
import {getMyChannel} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import {getThreadById} from '@/database/queries/thread';
import {getUserById} from '@/database/queries/user';
import type {Database} from '@/database/records/database';

const COLLAPSED = {CollapsedThreads: 'always_on'};
const FLAT = {CollapsedThreads: 'disabled'};

const root = aPost({id: 'root', user_id: 'user'});

async function counts(database: Database) {
  const member = await getMyChannel(database, 'channel');
  return member?.isUnread ? [member.messageCount, member.mentionsCount] : 'read';
}

test.each([
  {name: 'a message', by: 'bob', fields: {}, after: [1, 0]},
  {name: 'a mention', by: 'bob', fields: {message: '@alice look'}, after: [1, 1]},
  {name: 'an own message from another device', by: 'alice', fields: {}, after: 'read'},
  {name: 'an own webhook', by: 'alice', fields: {props: {from_webhook: 'true'}}, after: [1, 0]},
  {name: 'word of a new member', by: 'bob', fields: {type: 'system_join_channel'}, after: 'read'},
  {name: 'a reply', by: 'bob', fields: {root_id: 'root'}, after: [1, 0]},
  {name: 'a reply in a collapsed thread', by: 'bob', fields: {root_id: 'root'}, config: COLLAPSED, after: 'read'},
])('$name is stored, and leaves the channel $after', async ({by, fields, config = FLAT, after}) => {
  const {server, database, handled} = await connectedServer({config, posts: [root]});
  server.as('alice').view('channel');
  const {id} = server.as(by).post('channel', 'hello', fields);
  await handled();

  expect(await getPostById(database, id)).toBeDefined();
  expect(await counts(database)).toEqual(after);
});

test('an own message from another device leaves a channel unread that the user has marked so', async () => {
  const {serverUrl, server, database, handled} = await connectedServer({posts: [root]});
  await markChannelAsUnread(serverUrl, 'channel', {messageCount: 1, mentionsCount: 0, from: root.create_at});
  server.as('alice').post('channel', 'hello');
  await handled();

  expect(await counts(database)).not.toBe('read');
});

test('a burst of events ends as on the server, although its first post waits for its author', async () => {
  const {server, database, handled} = await connectedServer({config: FLAT});
  server.addUser({id: 'new', username: 'carol'});
  server.addChannel({id: 'channel', members: ['carol']});
  const release = server.stall('/users/ids');
  const carol = server.as('carol');
  const [edited, deleted] = ['one', 'two', 'three'].map((text) => carol.post('channel', text));
  carol.edit(edited.id, 'better');
  carol.delete(deleted.id);
  server.as('alice').view('channel');
  server.as('bob').post('channel', '@alice four');
  const elsewhere = server.as('bob').post('town-square', 'not held up');
  await eventually(async () => expect(await getPostById(database, elsewhere.id)).toBeDefined());
  release();
  await handled();

  const posts = await database.table(QX_TABLES.SERVER.POST).where({channelId: 'channel'}).sortBy('createAt').fetch();
  expect(posts.map(({message}) => message)).toEqual(['better', '', 'three', '@alice four']);
  expect(await counts(database)).toEqual([1, 1]);
  expect(await getUserById(database, 'new')).toBeDefined();
});

test('a crowd of strangers that joins, types and writes at once costs a few requests, and everybody has a name', async () => {
  const {server, database, handled} = await connectedServer();
  const crowd = Array.from({length: 20}, (_, number) => server.addUser({username: `guest${number}`}));
  const answer = server.delayAnswer('/users/ids', {times: 1});
  crowd.forEach(({id}) => {
    server.as(id).join('channel');
    server.as(id).type('channel', '');
    server.as(id).post('channel', 'Hello');
  });
  answer();
  await handled();

  expect(server.requests.filter((request) => request.endsWith('/users/ids')).length).toBeLessThan(10);
  const names = await Promise.all(crowd.map(async ({id}) => (await getUserById(database, id))?.username));
  expect(names).toEqual(crowd.map(({username}) => username));
});

test.each([
  {first: 'post_edited', stored: 'better'},
  {first: 'post_deleted', stored: undefined},
] as const)('"$first" before its post is remembered', async ({first, stored}) => {
  const {server, database, handled} = await connectedServer();
  stopClock();
  server.emit(first, {post: JSON.stringify(aPost({message: 'better', edit_at: 5}))});
  server.emit('posted', {post: JSON.stringify(aPost())});
  await handled();

  expect((await getPostById(database, 'post'))?.message).toBe(stored);
});

test('an edit that comes after the deletion does not bring the message back', async () => {
  const {server, database, handled} = await connectedServer({posts: [root]});
  server.emit('post_deleted', {post: JSON.stringify(root)});
  server.emit('post_edited', {post: JSON.stringify({...root, message: 'again', update_at: root.update_at + 9})});
  await handled();
  expect(await getPostById(database, 'root')).toMatchObject({message: '', deleteAt: expect.any(Number)});
});

test('an edit of a message that was fetched alone does not hide those after it, which were not', async () => {
  const {server, operator, database, handled} = await connectedServer({posts: [aPost({create_at: 40_000})]});
  const alone = server.addPost(aPost({id: 'alone', create_at: 10_000}));
  await operator.handlePosts({actionType: '', posts: [alone], prepareRecordsOnly: false});
  server.as('bob').edit('alone', 'better');
  await handled();
  expect(await getPostById(database, 'alone')).toMatchObject({message: 'better'});
  expect(await database.table(QX_TABLES.SERVER.POSTS_IN_CHANNEL).fetch()).toMatchObject([{earliest: 40_000}]);
});

test('whoever deletes a message deletes its replies, too', async () => {
  const {server, database, handled} = await connectedServer({posts: [root]});
  const reply = server.as('bob').reply('root', 'my password');
  await handled();
  expect(await getPostById(database, reply.id)).toBeDefined();
  server.as('alice').delete('root');
  await handled();
  expect(await getPostById(database, reply.id)).toBeUndefined();
});

test('the copies of a deleted message go from the quotes, also where the message was never stored', async () => {
  const embeds = [{type: 'permalink', data: {post_id: 'far', post: {message: 'my password'}}}];
  const {server, database, handled} = await connectedServer({posts: [aPost({id: 'quoting', metadata: {embeds}})]});
  server.emit('post_deleted', {post: JSON.stringify(aPost({id: 'far'}))});
  await handled();
  expect((await getPostById(database, 'quoting'))?.metadata?.embeds).toEqual([]);
});

test.each(['/users/ids', '/users/usernames'])('a message shows although %s gives no answer', async (lookup) => {
  const {server, database} = await connectedServer();
  const carol = server.addUser({username: 'carol'});
  server.addChannel({id: 'channel', members: ['carol']});
  server.stall(lookup);
  const {id} = server.as('carol').post('channel', '@nobody hello');
  await eventually(async () => expect(await getPostById(database, id)).toBeDefined(), {times: 300});
  server.reset();
  await eventually(async () => expect(await getUserById(database, carol.id)).toBeDefined());
});

test('the files of a channel are counted again when a message with one is deleted', async () => {
  const file_ids = ['plan'];
  const {server, handled, operator} = await connectedServer({
    prepare: (practice) => practice.addFile('plan.txt', 'text', {id: 'plan'}),
    posts: [{...root, file_ids}],
  });
  await operator.handleFiles({files: [aFile({id: 'plan', post_id: 'root'})], prepareRecordsOnly: false});
  server.as('alice').delete('root');
  await handled();
  await server.waitForRequest('/channels/channel/stats');
});

test.each(['arrives', 'is lost'])('a message sent from here stands once when the answer %s', async (fate) => {
  const {serverUrl, server, database, handled} = await connectedServer();
  if (fate === 'is lost') {
    server.loseAnswer(/POST \/api\/v4\/posts$/);
  }
  await createPost(serverUrl, {channel_id: 'channel', root_id: '', message: 'hello'});
  await eventually(() => expect(server.state.posts.all()).toHaveLength(1));
  await handled();

  const posts = database.table(QX_TABLES.SERVER.POST).where({});
  await eventually(async () => expect(await posts.fetchIds()).toEqual([server.state.posts.all()[0].id]));
  expect(await counts(database)).toBe('read');
});

test('a post that names another as its pending copy hides neither, and counts', async () => {
  const {serverUrl, server, database, handled} = await connectedServer({posts: [root]});
  await markChannelAsViewed(serverUrl, 'channel', {prepareRecordsOnly: false});
  const {id} = server.as('bob').post('channel', 'hello', {pending_post_id: 'root'});
  await handled();

  expect(await database.table(QX_TABLES.SERVER.POST).findAll([id, 'root'])).toHaveLength(2);
  expect(await counts(database)).not.toBe('read');
});

test.each([
  {name: 'unknown', isNamed: false},
  // The row of a lost channel can stay for the messages that are scheduled there.
  {name: 'of which only the name is stored', isNamed: true},
])('a reply in a channel $name brings the channel and its root', async ({isNamed}) => {
  const {server, database, operator, handled} = await connectedServer();
  const channel = server.addChannel({id: 'new', members: ['bob']});
  await operator.handleChannel({channels: isNamed ? [channel] : [], prepareRecordsOnly: false});
  const first = server.as('bob').post('new', 'first');
  server.addChannel({id: 'new', members: ['alice']});
  const reply = server.as('bob').reply(first.id, 'second');
  await handled();

  expect(await getMyChannel(database, 'new')).toBeDefined();
  expect(await database.table(QX_TABLES.SERVER.CATEGORY_CHANNEL).where({channelId: 'new'}).fetchCount()).toBe(1);
  expect(await getPostById(database, reply.id)).toBeDefined();
  await eventually(async () => expect(await getPostById(database, first.id)).toBeDefined());
});

test('a collapsed thread follows its replies, their deletion, reading and unfollowing', async () => {
  const {server, database, handled} = await connectedServer({config: COLLAPSED});
  const {id} = server.as('alice').post('channel', 'question');
  const [reply] = ['one', '@alice two'].map((text) => server.as('bob').reply(id, text));
  await handled();
  const thread = await getThreadById(database, id);
  expect([thread?.replyCount, thread?.unreadReplies, thread?.unreadMentions]).toEqual([2, 2, 1]);

  const route = `/api/v4/users/me/teams/team/threads/${id}`;
  server.as('alice').request('PUT', `${route}/read/${Date.now() + 1000}`);
  server.as('alice').request('DELETE', `${route}/following`);
  await handled();
  expect([thread?.unreadReplies, thread?.isFollowing]).toEqual([0, false]);

  server.stall(route);
  server.as('bob').delete(reply.id);
  await handled();
  expect(thread?.replyCount).toBe(1);
});

test('marking a post as unread on another device counts from that post, and one right after it once', async () => {
  const posts = [1, 2, 3].map((n) => aPost({id: `p${n}`, user_id: 'other', create_at: n * 1000}));
  const {server, database, handled} = await connectedServer({posts});
  server.as('alice').view('channel');
  server.as('alice').request('POST', '/api/v4/users/me/posts/p2/set_unread', {});
  server.as('bob').post('channel', '@alice look');
  await handled();

  expect(await counts(database)).toEqual([3, 1]);
});

test("acknowledgements and the translation into the user's language reach the post", async () => {
  const {server, database, handled} = await connectedServer({posts: [root]});
  const acknowledgement = (user_id: string) => ({
    acknowledgement: JSON.stringify({post_id: 'root', user_id, acknowledged_at: 1}),
  });
  server.emit('post_acknowledgement_added', acknowledgement('user'));
  server.emit('post_acknowledgement_added', acknowledgement('other'));
  server.emit('post_acknowledgement_removed', acknowledgement('user'));
  const entry = {state: 'ready', src_lang: 'vi', translation: '{"message":"hello"}'};
  server.emit('post_translation_updated', {object_id: 'root', translations: {en: entry, de: entry}});
  await handled();

  const metadata = (await getPostById(database, 'root'))?.metadata;
  expect(metadata?.acknowledgements?.map(({user_id}) => user_id)).toEqual(['other']);
  expect(metadata?.translations).toEqual({en: {state: 'ready', source_lang: 'vi', object: {message: 'hello'}}});
});
