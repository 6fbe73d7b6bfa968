import {secureStorage} from '@/platform/secure_storage';
import {testDevice} from '@/platform/testing';
import {startDetached} from '@/utils/detached';

import {
  clearCachedServerCredentials,
  getAllServerCredentials,
  getPreauthSecret,
  getServerCredentials,
  removePreauthSecret,
  removeServerCredentials,
  setServerCredentials,
} from './credentials';

const A = 'https://a.test';
const B = 'https://b.test:8065/chat';

beforeEach(() => {
  testDevice.reset();
  clearCachedServerCredentials();
});

test('servers that sign in at the same time are all found at the next start', async () => {
  await Promise.all([setServerCredentials(A, 'ta', 'secret'), setServerCredentials(B, 'tb')]);
  expect(await getAllServerCredentials([])).toEqual([
    {serverUrl: A, userId: 'ta', token: 'ta', preauthSecret: 'secret'},
    {serverUrl: B, userId: 'tb', token: 'tb'},
  ]);
});

test('the first load decides which servers count, and later changes reach it', async () => {
  await Promise.all([setServerCredentials(A, 'ta'), setServerCredentials(B, 'tb')]);
  (await getAllServerCredentials([A]))[0].token = 'changed by a caller';
  expect((await getServerCredentials(B))?.token).toBe('tb');
  expect(await getAllServerCredentials([B])).toMatchObject([{token: 'ta'}]);

  await setServerCredentials(B, 'renewed');
  await removeServerCredentials(A);
  expect(await getAllServerCredentials()).toMatchObject([{token: 'renewed'}]);
});

test.each([
  {user: 'x,y,id', password: 't', read: {userId: 'id', token: 't'}},
  {user: 'u', password: '', read: undefined},
  {user: 'u', password: 'undefined', read: undefined},
])('an entry of "$user" with "$password" reads as $read', async ({user, password, read}) => {
  await secureStorage.setCredential(A, user, password);
  expect(await getServerCredentials(A)).toEqual(read && {serverUrl: A, ...read});
});

test.each([
  {name: 'stays when the token is empty', change: () => setServerCredentials(A, '', 'new'), secret: 'old'},
  {name: 'stays after a sign-out', change: () => removeServerCredentials(A), secret: 'old'},
  {name: 'goes with a token that has none', change: () => setServerCredentials(A, 't'), secret: undefined},
  {name: 'goes when it is removed', change: () => removePreauthSecret(A), secret: undefined},
])('the secret $name', async ({change, secret}) => {
  await setServerCredentials(A, 't', 'old');
  await change();
  expect(await getPreauthSecret(A)).toBe(secret);
});

test.each(['reportsFalse', 'rejects'] as const)('when the storage %s, only a failed sign-out throws', async (how) => {
  await setServerCredentials(A, 'old', 'secret');
  const before = await getAllServerCredentials();

  testDevice.secureStorage.failNextWrite(how);
  await setServerCredentials(A, 'new');
  testDevice.secureStorage.failNextWrite(how);
  await removePreauthSecret(A);
  testDevice.secureStorage.failNextWrite(how);
  await expect(removeServerCredentials(A)).rejects.toThrow();
  expect(await getAllServerCredentials()).toEqual(before);
});

test('a token that is still being stored does not come back after a sign-out', async () => {
  await getAllServerCredentials();
  startDetached(setServerCredentials(A, 't', 'secret'), 'storing');
  await removeServerCredentials(A);
  expect(await getAllServerCredentials()).toEqual([]);
  expect(await secureStorage.listServers()).toEqual([]);
});

test('a full device can still sign out', async () => {
  await setServerCredentials(A, 't');
  await getAllServerCredentials();
  testDevice.secureStorage.setFull(true);
  await removeServerCredentials(A);
  expect(await getServerCredentials(A)).toBeUndefined();
});
