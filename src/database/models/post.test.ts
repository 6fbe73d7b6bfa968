/*
 * Tests what a stored post does with the rows around it: deleting them along with it, telling
 * whether replies are loaded, and giving the server's form. Every test fills a fresh database with
 * just the rows that it needs and then looks at the tables or at the result. The last test does
 * the same for scheduled posts.
 */
import {emptyServerDatabase, storeRows} from '@test/server_database';

import {QX_TABLES} from '@/constants/database';
import type {Database} from '@/database/records/database';

import {prepareDeletePosts} from './post';

const {DRAFT, FILE, POST, POSTS_IN_THREAD, REACTION, SCHEDULED_POST, THREAD, THREAD_PARTICIPANT, THREADS_IN_TEAM} =
  QX_TABLES.SERVER;

let database: Database;
// A new database for each test lets the tests reuse ids such as 'post' and 'root' without meeting
// each other's rows.
beforeEach(async () => {
  database = await emptyServerDatabase();
});
afterEach(() => database.close());

describe('deleting posts', () => {
  const TABLES = [POST, DRAFT, FILE, REACTION, POSTS_IN_THREAD, THREAD, THREAD_PARTICIPANT, THREADS_IN_TEAM];

  /** A post with rows in every table. The id of each begins with the post's. */
  async function storeWholePost(id: string, pendingPostId = '') {
    await storeRows(database.table(DRAFT), {id, rootId: id});
    await storeRows(database.table(FILE), {id, postId: id});
    await storeRows(database.table(REACTION), {id, postId: id});
    // Two chunks, so that a deletion which took only the newest one would leave a row behind and
    // fail the test.
    await storeRows(
      database.table(POSTS_IN_THREAD),
      {id, rootId: id, latest: 2},
      {id: `${id} older`, rootId: id, latest: 1},
    );
    // A thread has no column for its post: its own id is the post's.
    await storeRows(database.table(THREAD), {id});
    await storeRows(database.table(THREAD_PARTICIPANT), {id, threadId: id});
    await storeRows(database.table(THREADS_IN_TEAM), {id, threadId: id});
    const [post] = await storeRows(database.table(POST), {id, pendingPostId});
    return post;
  }

  // Names the tables with at least one row whose id begins with the post's; 'gone older' counts
  // for 'gone'. The result keeps the order of `TABLES`, so it can be compared with that list
  // directly. Ids of posts in one test must not begin with each other.
  async function tablesThatHold(postId: string) {
    const ids = await Promise.all(TABLES.map((table) => database.table(table).fetchIds()));
    return TABLES.filter((_, index) => ids[index].some((id) => id.startsWith(postId)));
  }

  test('a post takes all that hangs on it along, and nothing of another post', async () => {
    const post = await storeWholePost('gone');
    await storeWholePost('other');
    await post.destroyPermanently();
    expect(await tablesThatHold('gone')).toEqual([]);
    expect(await tablesThatHold('other')).toEqual(TABLES);
  });

  // With `keepUnsent`, the sent post still loses its other rows but keeps its draft, and the
  // unsent post keeps everything.
  test.each([
    {keepUnsent: false, ofSent: [], ofPending: []},
    {keepUnsent: true, ofSent: [DRAFT], ofPending: TABLES},
  ])(
    'drafts and unsent posts are spared only when that is asked for: $keepUnsent',
    async ({keepUnsent, ofSent, ofPending}) => {
      // A post is unsent while its pending id equals its id. 'sent' has 'user:1' as its pending
      // id, so it counts as sent; 'user:2' has its own id there.
      const posts = [await storeWholePost('sent', 'user:1'), await storeWholePost('user:2', 'user:2')];
      // The first call only prepares the deletions; nothing is gone until `write` has run.
      await database.write(await prepareDeletePosts(posts, {keepUnsent}));
      expect(await tablesThatHold('sent')).toEqual(ofSent);
      expect(await tablesThatHold('user:2')).toEqual(ofPending);
    },
  );
});

// A chunk counts only if its root is stored as well. In the last case there is a chunk for 'root'
// but no such post, so the answer is false; 'lonely' is stored but has no chunk.
test.each([
  {name: 'a root with loaded replies', id: 'root', rootId: '', expected: true},
  {name: 'a root without', id: 'lonely', rootId: '', expected: false},
  {name: 'a reply to a stored root', id: 'reply', rootId: 'stored', expected: true},
  {name: 'a reply whose root is not stored', id: 'reply', rootId: 'root', expected: false},
])('hasReplies of $name is $expected', async ({id, rootId, expected}) => {
  const [post] = await storeRows(database.table(POST), {id, rootId}, {id: 'stored'});
  await storeRows(database.table(POSTS_IN_THREAD), {rootId: 'root'}, {rootId: 'stored'});
  expect(await post.hasReplies()).toBe(expected);
});

test("a post in the server's form names its own files, and has records in place of null", async () => {
  const [post] = await storeRows(database.table(POST), {id: 'post', metadata: null, props: null});
  await storeRows(
    database.table(FILE),
    {id: 'a', postId: 'post'},
    {id: 'b', postId: 'other'},
    {id: 'c', postId: 'post'},
  );
  // File 'b' hangs on another post and must not appear.
  const {file_ids, metadata, props} = await post.toApi();
  expect({file_ids, metadata, props}).toEqual({file_ids: ['a', 'c'], metadata: {}, props: {}});
});

test("a scheduled post in the server's form repeats its priority at the top", async () => {
  const priority = {priority: 'urgent'} as const;
  const [urgent, plain] = await storeRows(database.table(SCHEDULED_POST), {metadata: {priority}}, {});
  expect(urgent.toApi('me')).toMatchObject({user_id: 'me', priority, metadata: {priority}, files: []});
  // Without a priority the key itself has to be absent, not merely undefined, which
  // `toHaveProperty` tells apart.
  expect(plain.toApi('me')).not.toHaveProperty('priority');
});
