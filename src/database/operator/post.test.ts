import {aCustomEmoji, aFile, aPost, aReaction, aThread} from '@test/fixtures';

import type {PostsActionType} from '@/constants/action_type';
import type {RawPost} from '@/types/post';

import {emptyOperator, WRITE} from './testing';

async function setUp() {
  const kit = await emptyOperator();
  const store = (posts: RawPost[], actionType: PostsActionType | '' = '') =>
    kit.operator.handlePosts({actionType, posts, order: posts.map(({id}) => id).reverse(), ...WRITE});
  return {...kit, store};
}

const burning = (metadata: RawPost['metadata']) => ({type: 'burn_on_read', metadata});

test.each([
  {name: 'a newer copy replaces it', before: {}, after: {update_at: 1001}, message: 'second'},
  {name: 'an equally old copy does not', before: {}, after: {}, message: 'first'},
  {name: 'an older copy does not', before: {}, after: {update_at: 999}, message: 'first'},
  {name: 'revealing replaces it', before: burning({expire_at: 0}), after: burning({expire_at: 5}), message: 'second'},
  {name: 'a new reader replaces it', before: burning({}), after: burning({recipients: ['a']}), message: 'second'},
  {name: 'a hidden copy does not', before: burning({expire_at: 5}), after: burning({}), message: 'first'},
])('a stored post: $name', async ({before, after, message}) => {
  const {store, rows} = await setUp();
  await store([aPost({message: 'first', ...before})]);
  await store([aPost({message: 'second', ...after})]);
  expect((await rows('Post')).map((post) => post.message)).toEqual([message]);
});

test('metadata is spread over its tables, and follows the later copies', async () => {
  const {store, rows, ids} = await setUp();
  const metadata = {
    reactions: [aReaction(), aReaction({user_id: 'other'})],
    files: [aFile({id: 'f1'}), aFile({id: 'f2'})],
    emojis: [aCustomEmoji()],
    priority: {priority: 'urgent' as const},
  };
  await store([aPost({file_ids: ['f1', 'f2'], metadata: Object.freeze(metadata)})]);
  const [post] = await rows('Post');
  expect(post.metadata).toEqual({priority: {priority: 'urgent'}});
  expect(await ids('CustomEmoji')).toEqual(['emoji']);

  await store([aPost({update_at: 2000, file_ids: ['f2']})]);
  expect(post.metadata).toEqual({priority: {priority: 'urgent'}});
  expect(await ids('File')).toEqual(['f2']);
  expect(await ids('Reaction')).toHaveLength(2);

  await store([aPost({update_at: 3000, metadata: {reactions: [aReaction()]}})]);
  expect(post.metadata).toBeNull();
  expect(await ids('File')).toEqual([]);
  expect(await ids('Reaction')).toEqual(['post-user-smile']);
});

test("the server's post takes the place of its pending copy and keeps the file on the device", async () => {
  const {store, rows, ids} = await setUp();
  const sent = (id: string, localPath?: string) =>
    aPost({id, pending_post_id: 'user:1', file_ids: ['file'], metadata: {files: [aFile({post_id: id, localPath})]}});
  await store([sent('user:1', '/notes.txt')]);
  await store([sent('final')]);
  expect(await ids('Post')).toEqual(['final']);
  expect(await rows('File')).toMatchObject([{postId: 'final', localPath: '/notes.txt'}]);
});

test('a deleted post goes at once with its replies, their quotes and all that hangs on it, and brings none back', async () => {
  const {store, operator, ids, rows} = await setUp();
  const post = aPost({file_ids: ['file'], metadata: {reactions: [aReaction()], files: [aFile()]}});
  const reply = aPost({id: 'reply', root_id: 'post'});
  const embeds = [{type: 'permalink', data: {post_id: 'reply', post: reply}}];
  await store([post, reply, aPost({id: 'quoting', metadata: {embeds}})], 'RECEIVED_IN_THREAD');
  await operator.handleThreads({threads: [aThread()], teamId: 'team', ...WRITE});

  const posts = [{...post, delete_at: 5}, aPost({id: 'never stored', delete_at: 5})];
  expect(await operator.handlePosts({actionType: '', posts, prepareRecordsOnly: true})).toEqual([]);
  expect(await rows('Post')).toMatchObject([{id: 'quoting', metadata: {embeds: []}}]);
  for (const table of ['Reaction', 'File', 'Thread', 'ThreadInTeam', 'PostsInThread'] as const) {
    expect([table, await ids(table)]).toEqual([table, []]);
  }
});

test('an answer that was written before a deletion brings back neither the post nor its replies and thread', async () => {
  const {store, operator, ids} = await setUp();
  operator.noteDeletedPosts(['post']);
  await store([aPost(), aPost({id: 'reply', root_id: 'post'}), aPost({id: 'other', delete_at: undefined})]);
  await operator.handleThreads({threads: [aThread()], teamId: 'team', ...WRITE});
  for (const table of ['Thread', 'ThreadInTeam', 'ThreadParticipant'] as const) {
    expect([table, await ids(table)]).toEqual([table, []]);
  }
  expect(await ids('Post')).toEqual(['other']);
});

test('a page and an event that bring one post at the same moment are both stored', async () => {
  const {store, ids, logged} = await setUp();
  const post = aPost({metadata: {reactions: [aReaction()]}});
  await Promise.all([store([post, aPost({id: 'other'})]), store([post])]);
  expect([await ids('Post'), await ids('Reaction'), logged]).toEqual([['other', 'post'], ['post-user-smile'], []]);
});

test.each([
  {first: 'old', second: 'new'},
  {first: 'new', second: 'old'},
] as const)(
  'of two versions that arrive at the same moment the newer one is stored: $first, $second',
  async (order) => {
    const {store, rows} = await setUp();
    const versions = {old: aPost({message: 'old'}), new: aPost({message: 'new', update_at: 2000})};
    await Promise.all([store([versions[order.first]]), store([versions[order.second]])]);
    expect((await rows('Post')).map(({message}) => message)).toEqual(['new']);
  },
);

test('a call that fails leaves nothing prepared', async () => {
  const {store, rows} = await setUp();
  await store([aPost()]);
  const [post] = await rows('Post');
  await expect(store([aPost({update_at: 2000, message: 'edited'})], 'RECEIVED_AFTER')).rejects.toThrow(
    'RECEIVED_AFTER',
  );
  expect([post.message, post.pending]).toEqual(['hello', undefined]);
});

const postsAt = (stretch: string, fields?: Partial<RawPost>) =>
  stretch.split('-').map((time) => aPost({id: time, create_at: Number(time), ...fields}));

test.each<[PostsActionType | '', string, string, string]>([
  ['RECEIVED_IN_CHANNEL', '', '100-200', '100-200'],
  ['RECEIVED_IN_CHANNEL', '100-200 300-400', '150-350', '100-400'],
  ['RECEIVED_IN_CHANNEL', '100-200 300-400', '250-260', '100-200 250-260 300-400'],
  ['RECEIVED_IN_CHANNEL', '100-200 300-400', '50-450', '50-450'],
  ['RECEIVED_IN_CHANNEL', '100-200 300-400', '200-250', '100-250 300-400'],
  ['RECEIVED_IN_CHANNEL', '100-400', '150-350', '100-400'],
  ['RECEIVED_NEW', '', '500', '500-500'],
  ['RECEIVED_NEW', '10-20 100-400', '500', '10-20 100-500'],
  ['RECEIVED_NEW', '100-400', '350', '100-400'],
  ['RECEIVED_NEW', '100-400', '50', '50-400'],
  ['RECEIVED_NEW', '100000-400000', '50', '100000-400000'],
  ['RECEIVED_SINCE', '100-400', '50-500', '100-500'],
  ['RECEIVED_BEFORE', '10-20 60-80 100-400', '50-90', '10-20 50-400'],
  ['RECEIVED_BEFORE', '30-60 100-400', '50-90', '30-400'],
  ['RECEIVED_IN_THREAD', '100-400', '500', '100-400'],
  ['RECEIVED_AROUND', '', '500', ''],
  ['', '', '500', ''],
])('%s: the chunks "%s" and the posts %s give "%s"', async (actionType, before, page, after) => {
  const {store, database} = await setUp();
  for (const stretch of before.split(' ').filter(Boolean)) {
    await store(postsAt(stretch), 'RECEIVED_IN_CHANNEL');
  }
  await store(postsAt(page), actionType);
  const chunks = await database.table('PostsInChannel').sortBy('earliest').fetch();
  expect(chunks.map((chunk) => `${chunk.earliest}-${chunk.latest}`).join(' ')).toBe(after);
});

test.each(['page first', 'new post first'])(
  'the first page of a channel and a new post that arrive at the same moment make one chunk (%s)',
  async (order) => {
    const {store, rows} = await setUp();
    const arrivals = [
      () => store(postsAt('100-500'), 'RECEIVED_IN_CHANNEL'),
      () => store(postsAt('500'), 'RECEIVED_NEW'),
    ];
    await Promise.all((order === 'page first' ? arrivals : arrivals.reverse()).map((arrive) => arrive()));
    expect(await rows('PostsInChannel')).toMatchObject([{earliest: 100, latest: 500}]);
  },
);

test('only live posts that the order names make a chunk', async () => {
  const {operator, rows} = await setUp();
  const posts = [...postsAt('10-200-300'), ...postsAt('100', {delete_at: 5})];
  await operator.handlePosts({actionType: 'RECEIVED_IN_CHANNEL', posts, order: ['300', '200', '100'], ...WRITE});
  expect(await rows('PostsInChannel')).toMatchObject([{channelId: 'channel', earliest: 200, latest: 300}]);
});

test("a thread's chunk leaves out what came before a gap, also if events have brought replies since", async () => {
  const {store, rows} = await setUp();
  const storePage = (times: string) =>
    store([aPost({id: 'root'}), ...postsAt(times, {root_id: 'root'})], 'RECEIVED_IN_THREAD');
  await storePage('10-20');
  await store(postsAt('90', {root_id: 'root'}), 'RECEIVED_IN_THREAD');
  await storePage('80-95');
  expect(await rows('PostsInThread')).toMatchObject([{earliest: 80, latest: 95}]);
  await storePage('60-70');
  expect(await rows('PostsInThread')).toMatchObject([{earliest: 60, latest: 95}]);
});

test("a thread's chunk grows as the user scrolls through a channel in which threads are not collapsed", async () => {
  const {store, rows} = await setUp();
  await store(postsAt('800000-900000', {root_id: 'root'}), 'RECEIVED_IN_CHANNEL');
  await store(postsAt('100000-200000', {root_id: 'root'}), 'RECEIVED_BEFORE');
  expect(await rows('PostsInThread')).toMatchObject([{earliest: 100_000, latest: 900_000}]);
});

test("a thread's chunk grows with its replies, unless they come from a search", async () => {
  const {store, rows} = await setUp();
  await store(postsAt('20-25', {root_id: 'root'}), 'RECEIVED_IN_THREAD');
  await store(postsAt('10-22', {root_id: 'root'}), 'RECEIVED_SINCE');
  await store(postsAt('99', {root_id: 'root'}));
  expect(await rows('PostsInThread')).toMatchObject([{rootId: 'root', earliest: 10, latest: 25}]);
});
