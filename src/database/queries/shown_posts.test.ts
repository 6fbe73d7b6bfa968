import {emptyServerDatabase, storeRows} from '@test/server_database';

import {queryShownPosts} from './shown_posts';

const at = (createAt: number, more = {}) => ({id: `p${createAt}`, channelId: 'channel', createAt, ...more});

const POSTS = [
  at(1),
  at(9, {pendingPostId: 'p9'}),
  at(10),
  at(11),
  at(12, {rootId: 'p10'}),
  at(13),
  at(14),
  at(15, {channelId: 'elsewhere'}),
  at(30),
  at(31, {pendingPostId: 'p31'}),
];

const CHUNKS = [
  {channelId: 'channel', earliest: 1, latest: 2},
  {channelId: 'channel', earliest: 10, latest: 20},
];

test.each([
  {name: 'the newest chunk and unsent posts around it', anchor: 13, depth: 300, shown: [31, 14, 13, 12, 11, 10, 9]},
  {name: 'all after the anchor and a few up to it', anchor: 13, depth: 2, shown: [31, 14, 13, 12]},
  {name: 'a depth that counts only roots', anchor: 13, depth: 2, rootsOnly: true, shown: [31, 14, 13, 11]},
  {name: 'only unsent posts without a chunk', anchor: 13, depth: 300, chunks: [], shown: [31, 9]},
])('a channel shows $name', async ({anchor, depth, rootsOnly = false, chunks = CHUNKS, shown}) => {
  const database = await emptyServerDatabase();
  await storeRows(database.table('Post'), ...POSTS);
  await storeRows(database.table('PostsInChannel'), ...chunks);

  const posts = await queryShownPosts(database, 'channel', {anchor, depth, rootsOnly}).fetch();

  expect(posts.map(({createAt}) => createAt)).toEqual(shown);
});
