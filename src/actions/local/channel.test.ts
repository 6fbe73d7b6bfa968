import {signedInServer} from '@test/signed_in_server';

import {getMyChannel} from '@/database/queries/channel';

import {updateLastPostAt} from './channel';

test('the time of the last post only grows', async () => {
  const {serverUrl, database} = await signedInServer();
  const time = Date.now() + 1000;

  expect(await updateLastPostAt(serverUrl, 'channel', time)).toHaveProperty('member');
  expect(await updateLastPostAt(serverUrl, 'channel', time)).toEqual({});
  expect(await updateLastPostAt(serverUrl, 'channel', time - 1)).toEqual({});
  expect(await updateLastPostAt(serverUrl, 'unknown', time)).toEqual({error: 'not a member'});
  expect((await getMyChannel(database, 'channel'))?.lastPostAt).toBe(time);
});
