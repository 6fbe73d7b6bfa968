import {emptyServerDatabase, storeRows} from '@test/server_database';
import {waitFor} from '@testing-library/react-native';
import type {Observable} from 'rxjs';

import {observeFilesForPost} from '@/database/queries/file';

import {whenFirstRowsReady} from './first_rows';

function valueAtHand<T>(source: Observable<T>): T | undefined {
  let value: T | undefined;
  source.subscribe((heard) => (value = heard)).unsubscribe();
  return value;
}

test('a post reaches its list once its files are at hand, also when it takes the place of its unsent copy', async () => {
  const database = await emptyServerDatabase();
  const heard: unknown[] = [];
  const posts = database.table('Post').sortBy('createAt', 'desc').observe();
  posts.pipe(whenFirstRowsReady(database, (shown) => shown)).subscribe(([newest]) => {
    heard.push(newest && [newest.id, valueAtHand(observeFilesForPost(database, newest.id))?.length]);
  });
  await storeRows(database.table('File'), {id: 'a', postId: 'copy'}, {id: 'b', postId: 'post'});
  await storeRows(database.table('Post'), {id: 'copy', channelId: 'c', createAt: 1});
  await storeRows(database.table('Post'), {id: 'post', channelId: 'c', createAt: 2});
  await waitFor(() => expect(heard).toEqual([undefined, ['copy', 1], ['post', 1]]));
});
