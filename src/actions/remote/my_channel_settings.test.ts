import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';
import {emissionsOf} from '@test/streams';

import {observeIsMutedSetting} from '@/database/queries/channel';

import {setMyChannelAutotranslation, toggleMuteChannel} from './my_channel_settings';

test.each([
  {status: 200, muted: [false, true, false]},
  {status: 403, muted: [false]},
])('muting and unmuting that are answered with $status show as $muted', async ({status, muted}) => {
  const {serverUrl, database, server} = await signedInServer();
  const seen = await emissionsOf(observeIsMutedSetting(database, 'channel'));
  server.answerWith(status);

  await toggleMuteChannel(serverUrl, 'channel');
  const result = await toggleMuteChannel(serverUrl, 'channel');

  expect('error' in result).toBe(status !== 200);
  expect(seen).toEqual(muted);
});

test.each([
  {enabled: true, posts: 1},
  {enabled: false, posts: 0},
])("setting one's own translation from true to $enabled leaves $posts posts", async ({enabled, posts}) => {
  const {serverUrl, database} = await signedInServer({posts: [aPost()]});
  expect(await setMyChannelAutotranslation(serverUrl, 'channel', enabled)).toEqual({});
  expect(await database.table('Post').fetchCount()).toBe(posts);
});
