import {aPost} from '@test/fixtures';
import {testRequests} from '@test/requests';

const practice = testRequests([
  [
    (c) => c.createPost({channel_id: 'c1', message: '"5%"\0'}),
    'POST /api/v4/posts',
    {channel_id: 'c1', message: '"5%"\0'},
  ],
  [(c) => c.updatePost(aPost({id: 'p1'})), 'PUT /api/v4/posts/p1', aPost({id: 'p1'})],
  [(c) => c.patchPost({id: 'p1', message: 'hi'}), 'PUT /api/v4/posts/p1/patch', {id: 'p1', message: 'hi'}],
  [(c) => c.deletePost('p1'), 'DELETE /api/v4/posts/p1'],
  [(c) => c.getPost('p1'), 'GET /api/v4/posts/p1'],
  [(c) => c.getPostInfo('p1'), 'GET /api/v4/posts/p1/info'],
  [(c) => c.getFileInfosForPost('p1'), 'GET /api/v4/posts/p1/files/info'],
  [
    (c) => c.getPostThread('p1', {fetchAll: true}),
    'GET /api/v4/posts/p1/thread?skipFetchThreads=false&collapsedThreads=false&collapsedThreadsExtended=false&direction=up',
  ],
  [
    (c) => c.getPostThread('p1', {fetchThreads: false, direction: 'down', fromPost: 'p9', fromCreateAt: 1700}),
    'GET /api/v4/posts/p1/thread?skipFetchThreads=true&collapsedThreads=false&collapsedThreadsExtended=false&direction=down&perPage=60&fromPost=p9&fromCreateAt=1700',
  ],
  [
    (c) => c.getPosts('c1'),
    'GET /api/v4/channels/c1/posts?page=0&per_page=60&collapsedThreads=false&collapsedThreadsExtended=false',
  ],
  [
    (c) => c.getPostsSince('c1', 17, true),
    'GET /api/v4/channels/c1/posts?since=17&collapsedThreads=true&collapsedThreadsExtended=true',
  ],
  [
    (c) => c.getPostsBefore('c1'),
    'GET /api/v4/channels/c1/posts?before=&page=0&per_page=60&collapsedThreads=false&collapsedThreadsExtended=false',
  ],
  [
    (c) => c.getPostsAfter('c1', 'p1', 1, 30, true),
    'GET /api/v4/channels/c1/posts?after=p1&page=1&per_page=30&collapsedThreads=true&collapsedThreadsExtended=true',
  ],
  [(c) => c.getSavedPosts('u1'), 'GET /api/v4/users/u1/posts/flagged?channel_id=&team_id=&page=0&per_page=60'],
  [(c) => c.getPinnedPosts('c1'), 'GET /api/v4/channels/c1/pinned'],
  [(c) => c.pinPost('p1'), 'POST /api/v4/posts/p1/pin'],
  [(c) => c.unpinPost('p1'), 'POST /api/v4/posts/p1/unpin'],
  [
    (c) => c.markPostAsUnread('u1', 'p1'),
    'POST /api/v4/users/u1/posts/p1/set_unread',
    {collapsed_threads_supported: true},
  ],
  [(c) => c.acknowledgePost('p1', 'u1'), 'POST /api/v4/users/u1/posts/p1/ack'],
  [(c) => c.unacknowledgePost('p1', 'u1'), 'DELETE /api/v4/users/u1/posts/p1/ack'],
  [(c) => c.revealBoRPost('p1'), 'GET /api/v4/posts/p1/reveal'],
  [(c) => c.burnPostNow('p1'), 'DELETE /api/v4/posts/p1/burn'],
  [(c) => c.getReactionsForPost('p1'), 'GET /api/v4/posts/p1/reactions'],
  [(c) => c.addReaction('u1', 'p1', '+1'), 'POST /api/v4/reactions', {user_id: 'u1', post_id: 'p1', emoji_name: '+1'}],
  [(c) => c.removeReaction('u1', 'p1', '+1'), 'DELETE /api/v4/users/u1/posts/p1/reactions/+1'],
  [(c) => c.searchPosts('t1', 'hi', true), 'POST /api/v4/teams/t1/posts/search', {terms: 'hi', is_or_search: true}],
  [(c) => c.searchPosts('', 'hi', false), 'POST /api/v4/posts/search', {terms: 'hi', is_or_search: false}],
  [
    (c) => c.doPostAction('p1', 'a/b c:d'),
    'POST /api/v4/posts/p1/actions/a%2Fb%20c%3Ad',
    {selected_option: '', integration_format: 'attachment'},
  ],
  [
    (c) => c.doPostActionWithCookie('p1', 'a1', 'crumb', 'yes', {q: '1'}, ''),
    'POST /api/v4/posts/p1/actions/a1',
    {selected_option: 'yes', cookie: 'crumb', query: {q: '1'}, integration_format: ''},
  ],
  [(c) => c.sendTestNotification(), 'POST /api/v4/notifications/test'],
]);

test('a message whose answer is lost is not sent again', async () => {
  practice.server.loseAnswer();
  await expect(practice.client.createPost({channel_id: 'channel', message: 'Once'})).rejects.toThrow();
  expect(practice.server.requests).toEqual(['POST /api/v4/posts']);
});

test('a page of a channel or thread holds fewer posts when they are too long for one answer', async () => {
  const {client, server} = practice;
  const {id: channel_id} = server.addChannel({id: 'long', name: 'long'});
  const props = {data: 'x'.repeat(700_000)};
  for (let number = 0; number < 30; number++) {
    const root_id = number ? 'long0' : '';
    server.addPost(aPost({id: `long${number}`, root_id, channel_id, create_at: 1000 + number, props}));
  }
  const newest = [29, 28, 27, 26, 25, 24].map((number) => `long${number}`);
  expect((await client.getPosts(channel_id)).order).toEqual(newest);
  expect((await client.getPostThread('long0')).order).toEqual(['long0', ...newest]);
});

test('a search by a filter alone answers with lists, though the server has no words to name', async () => {
  const {id} = practice.server.as('bob').post('channel', 'Hello');
  expect(await practice.client.searchPosts('team', 'from:bob', false)).toMatchObject({
    order: [id],
    matches: {[id]: []},
  });
});
