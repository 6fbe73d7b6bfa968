import {emptyServerDatabase, storeRows} from '@test/server_database';

import {getPostById} from './post';
import {getIdsAround, queryShownPosts} from './shown_posts';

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

test.each([
  {name: 'the whole stretch around a message', id: 'p13', isCRTEnabled: false, around: 'p14 p13 p12 p11 p10'},
  {name: 'no replies while these have threads', id: 'p13', isCRTEnabled: true, around: 'p14 p13 p11 p10'},
  {name: 'a reply with the root of its thread', id: 'p12', isCRTEnabled: true, around: 'p12 p10'},
  {name: 'nothing around a message that was fetched alone', id: 'p30', isCRTEnabled: false, around: 'p30'},
])('knows $name', async ({id, isCRTEnabled, around}) => {
  const database = await emptyServerDatabase();
  await storeRows(database.table('Post'), ...POSTS);
  await storeRows(database.table('PostsInChannel'), ...CHUNKS);
  const post = await getPostById(database, id);
  expect(post && (await getIdsAround(database, post, isCRTEnabled)).join(' ')).toBe(around);
});
