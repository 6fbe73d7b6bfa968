import {signedInServer} from '@test/signed_in_server';

import {getMyChannel} from '@/database/queries/channel';

import {updateLastPostAt} from './channel';

test('the time of the last post only grows', async () => {
  const {serverUrl, database} = await signedInServer();
  const time = Date.now() + 1000;

  expect(await updateLastPostAt(serverUrl, 'channel', time, {prepareRecordsOnly: false})).toHaveProperty('member');
  expect(await updateLastPostAt(serverUrl, 'channel', time, {prepareRecordsOnly: false})).toEqual({});
  expect(await updateLastPostAt(serverUrl, 'channel', time - 1, {prepareRecordsOnly: false})).toEqual({});
  expect(await updateLastPostAt(serverUrl, 'unknown', time, {prepareRecordsOnly: false})).toEqual({
    error: 'not a member',
  });
  expect((await getMyChannel(database, 'channel'))?.lastPostAt).toBe(time);
});
