import {aPost} from '@test/fixtures';
import {emptyServerDatabase, storeRows} from '@test/server_database';

import {ServerDataOperator} from '@/database/operator/server';

import {prepareThreadsFromReceivedPosts} from './thread';

test('received roots become threads, and replies move the mark of a stored one', async () => {
  const database = await emptyServerDatabase();
  const [stored] = await storeRows(database.table('Thread'), {id: 'stored', lastFetchedAt: 5});
  const posts = [
    aPost({id: 'root', create_at: 7}),
    aPost({id: 'joined', type: 'system_join_channel'}),
    aPost({id: 'reply', root_id: 'stored', create_at: 6, update_at: 9}),
  ];
  await database.write(
    await prepareThreadsFromReceivedPosts(new ServerDataOperator(database), posts, {updateLastFetchedAt: true}),
  );
  expect(await database.table('Thread').fetchIds()).toEqual(['stored', 'root']);
  expect(stored.lastFetchedAt).toBe(9);
});
