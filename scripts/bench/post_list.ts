/*
 * Checks that the time to open a channel does not grow with the number of posts stored in it. Two
 * databases with one channel each are filled beforehand, and `openChannel` does the same query and
 * row preparation on both. Here `plain` is the small channel, not plain SQL.
 */
import {emptyServerDatabase} from '@test/server_database';

import type {PostModel} from '@/database/models/post';
import {queryShownPosts} from '@/database/queries/shown_posts';
import type {Database} from '@/database/records/database';
import {preparePostList} from '@/utils/post_rows';

import {compare, type Figure} from './measure';

const MINUTE = 60_000;

export async function* postListSuite(): AsyncIterable<Figure> {
  const [large, small] = [await channelOf(100_000), await channelOf(1000)];
  yield await compare('the rows of a channel with 100,000 stored posts, to those of one with 1,000', 2, {
    ours: () => () => openChannel(large),
    plain: () => () => openChannel(small),
  });
}

async function openChannel(database: Database) {
  // The stored posts are dated by minutes from 1970, so all of them lie before this anchor.
  const shown = queryShownPosts(database, 'channel', {anchor: Date.now(), depth: 300, rootsOnly: true});
  const posts: PostModel[] = await shown.fetch();
  return preparePostList(posts, {timezone: 'Asia/Ho_Chi_Minh'});
}

async function channelOf(count: number): Promise<Database> {
  const database = await emptyServerDatabase();
  const posts = Array.from({length: count}, (_, number) =>
    database
      .table('Post')
      .prepareCreate((row) =>
        Object.assign(row, {channelId: 'channel', createAt: number * MINUTE, message: `Post ${number}`}),
      ),
  );
  // One chunk spans all posts: of 1,000, the last is at minute 999 and `latest` at minute 1,000.
  const chunk = database
    .table('PostsInChannel')
    .prepareCreate((row) => Object.assign(row, {channelId: 'channel', earliest: 0, latest: count * MINUTE}));
  await database.write([...posts, chunk]);
  return database;
}
