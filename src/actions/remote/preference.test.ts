import {aPreference} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';
import {firstValueFrom} from 'rxjs';

import {handleReconnect} from '@/actions/remote/sync/reconnect';
import {querySavedPostsPreferences} from '@/database/queries/preference';
import {observePostSaved} from '@/database/queries/saved_post';

import {
  deleteSavedPost,
  openChannelIfNeeded,
  savePostPreference,
  savePreference,
  setDirectChannelVisible,
} from './preference';

const savedPosts = (count: number) =>
  Array.from({length: count}, (_, index) => ({...aPreference({name: `p${index}`}), category: 'flagged_post' as const}));

test.each([
  {code: 200, stored: 250},
  {code: 403, stored: 0},
])('250 preferences go in three requests; with one answer $code, $stored are stored', async ({code, stored}) => {
  const {serverUrl, database, server} = await signedInServer();
  server.answerWith(code, ({body}) => Array.isArray(body) && body.length === 50);
  await savePreference(serverUrl, savedPosts(250), {prepareRecordsOnly: false});
  expect(server.requests).toHaveLength(3);
  expect(await querySavedPostsPreferences(database).fetchCount()).toBe(stored);
});

test('a synchronisation deletes what the server no longer has', async () => {
  const {serverUrl, database, server} = await signedInServer();
  await savePreference(serverUrl, savedPosts(2), {prepareRecordsOnly: false});
  server.as('alice').request('POST', '/api/v4/users/me/preferences/delete', savedPosts(1));
  await handleReconnect(serverUrl);
  expect((await querySavedPostsPreferences(database).fetch()).map(({name}) => name)).toEqual(['p1']);
});

test('a post stays saved until the server agrees, and can be saved again at once', async () => {
  const {serverUrl, database, server} = await signedInServer();
  server.answerWith(403, '/delete', {times: 1});
  const states = [];
  for (const action of [savePostPreference, deleteSavedPost, deleteSavedPost, savePostPreference]) {
    await action(serverUrl, 'post');
    states.push(await firstValueFrom(observePostSaved(database, 'post')));
  }
  expect(states).toEqual([true, true, false, true]);
});

test('only a closed conversation is opened, and only once', async () => {
  let id = '';
  const {serverUrl, server} = await signedInServer({
    prepare: (cast) => ({id} = cast.addConversation('alice', 'bob')),
  });
  await setDirectChannelVisible(serverUrl, id, false);
  for (const channelId of ['channel', id, id]) {
    await openChannelIfNeeded(serverUrl, channelId);
  }
  const shown = {user_id: 'user', category: 'direct_channel_show', name: 'other'};
  expect(server.received.map(({body}) => body)).toMatchObject([
    [{...shown, value: 'false'}],
    [
      {...shown, value: 'true'},
      {category: 'channel_open_time', name: id},
    ],
  ]);
});
