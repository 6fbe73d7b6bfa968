/*
 * Tests posts through the HTTP routes: paging, threads, unread counts, burn-on-read and search.
 * Most tests share the eight posts of `startWithPosts`, whose fixed ids and times make the
 * expected orders and counts predictable. Bob writes on the server directly, while Alice acts as
 * the client whose view is checked.
 */
import type {PostList, RawPost} from '@/types/post';
import type {ThreadList} from '@/types/thread';

import {clientOf, start} from '../test_client';

/** Five roots by Bob, ten milliseconds apart, and three replies to the first. */
async function startWithPosts() {
  const server = await start();
  // The times run p1 10, p2 20, p3 30, r1 40, r2 50, p4 60, r3 70, p5 80. Only r2 mentions Alice,
  // which the tests of counts and threads rely on.
  ['p1', 'p2', 'p3', 'r1', 'r2', 'p4', 'r3', 'p5'].forEach((id, index) =>
    server.as('bob').post('channel', id === 'r2' ? '@alice' : id, {
      id,
      create_at: 10 + index * 10,
      root_id: id[0] === 'r' ? 'p1' : '',
    }),
  );
  return {server, alice: clientOf(server, 'alice')};
}

// Channel pages run from newest to oldest, and the neighbours are the posts just outside the page.
// With collapsed threads replies are left out, yet `since=65` brings p1, created at 10, because
// its reply r3 came at 70. Threads put the root first; `fromCreateAt` excludes the given time
// itself, so going down from 40 starts at r2, not r1.
test.each([
  {path: '/channels/channel/posts?per_page=3', order: 'p5 r3 p4', prev_post_id: 'r2', next_post_id: ''},
  {
    path: '/channels/channel/posts?per_page=3&collapsedThreads=true',
    order: 'p5 p4 p3',
    prev_post_id: 'p2',
    next_post_id: '',
  },
  {path: '/channels/channel/posts?before=p3', order: 'p2 p1', prev_post_id: '', next_post_id: 'p3'},
  {path: '/channels/channel/posts?after=p1&per_page=2', order: 'p3 p2', prev_post_id: 'p1', next_post_id: 'r1'},
  {path: '/channels/channel/posts?since=65&collapsedThreads=true', order: 'p5 p1'},
  {path: '/posts/p1/thread?direction=up&perPage=2', order: 'p1 r3 r2', has_next: true},
  {path: '/posts/r1/thread?direction=up&fromCreateAt=50', order: 'p1 r1', has_next: false},
  {path: '/posts/p1/thread?direction=down&fromCreateAt=40', order: 'p1 r2 r3', has_next: false},
])('$path lists $order', async ({path, order, ...neighbours}) => {
  const {alice} = await startWithPosts();
  expect((await alice(`GET ${path}`)).body).toMatchObject({order: order.split(' '), ...neighbours});
});

test('a post too deep to be written out again is refused, and its channel stays readable', async () => {
  const {alice} = await startWithPosts();
  // The body is written as text and sent as raw bytes, so the 9000 nested arrays reach the server
  // without the test client having to serialise them.
  const body = `{"channel_id": "channel", "message": "deep", "props": {"a": ${'['.repeat(9000)}${']'.repeat(9000)}}}`;
  expect((await alice('POST /posts', Buffer.from(body))).status).toBe(400);
  // A stored post of that depth would break each later listing of the channel, so the refusal must
  // leave nothing behind.
  expect((await alice('GET /channels/channel/posts')).status).toBe(200);
});

test('catching up brings reactions and deletions', async () => {
  const {server, alice} = await startWithPosts();
  server.as('bob').react('p2', 'eyes');
  server.as('bob').delete('p3');
  // All eight posts were created before 1000, so only the later changes can bring p2 and p3 into
  // the answer. The deleted post comes back emptied, with its deletion time, so that a client can
  // remove it.
  const {body} = await alice<PostList>('GET /channels/channel/posts?since=1000');
  expect(body.order).toEqual(['p3', 'p2']);
  expect(body.posts).toMatchObject({
    p2: {metadata: {reactions: [{emoji_name: 'eyes'}]}},
    p3: {message: '', delete_at: expect.any(Number)},
  });
});

test('the counts of a channel follow reading and marking as unread', async () => {
  const {alice} = await startWithPosts();
  const member = async () => (await alice('GET /channels/channel/members/me')).body;
  // Eight posts in total, five of them roots. Alice's one mention is in the reply r2, so it does
  // not count among the root mentions.
  expect((await alice('GET /channels/channel')).body).toMatchObject({total_msg_count: 8, total_msg_count_root: 5});
  expect(await member()).toMatchObject({msg_count: 0, mention_count: 1, mention_count_root: 0});
  await alice('POST /channels/members/me/view', {channel_id: 'channel'});
  expect(await member()).toMatchObject({msg_count: 8, msg_count_root: 5, mention_count: 0});
  await alice('POST /users/me/posts/p3/set_unread');
  // Marking from p3 leaves p1 and p2 as read, hence 2 and 2. The last view moves to 29, just
  // before p3 at 30, and the mention in r2 at 50 is unread again.
  expect(await member()).toMatchObject({msg_count: 2, msg_count_root: 2, mention_count: 1, last_viewed_at: 29});
});

test('whoever is mentioned in a thread follows it until they stop', async () => {
  const {alice} = await startWithPosts();
  const threads = async () => (await alice<ThreadList>('GET /users/me/teams/team/threads')).body.threads;
  expect(await threads()).toMatchObject([{id: 'p1', reply_count: 3, unread_replies: 3, unread_mentions: 1}]);
  // Reading up to 50 covers r1 at 40 and r2 at 50, the mention included. Only r3 at 70 stays
  // unread.
  await alice('PUT /users/me/teams/team/threads/p1/read/50');
  expect(await threads()).toMatchObject([{unread_replies: 1, unread_mentions: 0}]);
  await alice('DELETE /users/me/teams/team/threads/p1/following');
  // Without followed threads the list is null, not an empty array.
  expect(await threads()).toBeNull();
});

test('a burn-on-read post shows only between revealing and burning', async () => {
  const server = await start();
  const alice = clientOf(server, 'alice');
  const {id} = server.as('bob').post('channel', 'psst', {type: 'burn_on_read'});
  // Before revealing, the post can be fetched but its message is empty. Revealing brings the text
  // and sets an expiry time.
  expect((await alice<RawPost>(`GET /posts/${id}`)).body.message).toBe('');
  expect((await alice(`GET /posts/${id}/reveal`)).body).toMatchObject({
    message: 'psst',
    metadata: {expire_at: expect.any(Number)},
  });
  await alice(`DELETE /posts/${id}/burn`);
  expect((await alice(`GET /posts/${id}/reveal`)).body).toMatchObject({
    id: 'app.reveal_post.read_receipt_expired.error',
  });
  // A burnt post must be missing from the plain listing and from catching up, which would
  // otherwise report it as a change.
  for (const query of ['', '?since=1']) {
    expect((await alice<PostList>(`GET /channels/channel/posts${query}`)).body.order).toBeNull();
  }
});

// “releas” finds nothing because words match whole unless a star follows, while “pho” finds “Phở”
// without its accents. The date bounds exclude the days they name, so only the middle post is
// left. Results come newest first.
test.each([
  ['release', 'b a'],
  ['releas', ''],
  ['rele* -notes', 'a'],
  ['"release plan"', 'a'],
  ['pho', 'c'],
  ['#lunch', 'c'],
  ['c++', 'b'],
  ['from:bob', 'c b'],
  ['release in: town-square', 'b'],
  ['in:@bob', 'c'],
  ['after:2026-03-01 before:2026-03-03', 'b'],
])('a search for %s finds "%s"', async (terms, found) => {
  const server = await start();
  // Months count from 0, so 2 is March. Noon keeps a post on its calendar day for time zones less
  // than twelve hours from UTC.
  const day = (number: number) => Date.UTC(2026, 2, number, 12);
  server.as('alice').post('channel', 'The release plan', {id: 'a', create_at: day(1)});
  server.as('bob').post('town-square', 'Release notes, in C++', {id: 'b', create_at: day(2)});
  server.as('bob').post(server.addConversation('alice', 'bob').id, 'Phở? #lunch', {id: 'c', create_at: day(3)});
  const {body} = await clientOf(server, 'alice')<{order: string[] | null}>('POST /teams/team/posts/search', {terms});
  // An empty result may come as null, which is joined to an empty text here.
  expect((body.order ?? []).join(' ')).toBe(found);
});
