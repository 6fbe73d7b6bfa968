import {emptyServerDatabase, storeRows} from '@test/server_database';
import {waitFor} from '@testing-library/react-native';
import type {Observable} from 'rxjs';

import {observeFilesForPost} from '@/database/queries/file';

import {observeQuoted} from './content/quote';
import {whenFirstRowsReady} from './first_rows';
import {observeActivity} from './system/combined_user_activity';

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

test('the people of a row about who came, and the author of a quoted message, are at hand when it is drawn', async () => {
  const database = await emptyServerDatabase();
  const quoted = {postId: 'old', userId: 'bob', channelId: 'c'};
  const data = {post_id: 'old', post: {user_id: 'bob', channel_id: 'c', message: 'Hi'}};
  await storeRows(database.table('User'), {id: 'bob', username: 'bob'}, {id: 'carol', username: 'carol'});
  await storeRows(
    database.table('Post'),
    {id: 'link', channelId: 'c', createAt: 2, metadata: {embeds: [{type: 'permalink', url: '', data}]}},
    {id: 'came', channelId: 'c', createAt: 1, type: 'system_join_channel', userId: 'carol'},
  );
  const heard = jest.fn();
  const posts = database.table('Post').sortBy('createAt', 'desc').observe();
  posts.pipe(whenFirstRowsReady(database, (shown) => shown)).subscribe(() => {
    const came = valueAtHand(observeActivity(database, 'user-activity-came'));
    const author = valueAtHand(observeQuoted(database, quoted).author);
    heard(
      came?.users.map(({username}) => username),
      author?.username,
    );
  });
  await waitFor(() => expect(heard.mock.calls).toEqual([[['carol'], 'bob']]));
});
