import {drawAvatar} from '@chat_server/pictures/drawings';
import {signedInServer} from '@test/signed_in_server';

import {setCurrentUserId} from '@/actions/local/system';
import {getCurrentUserId} from '@/database/queries/system';
import {getCurrentUser} from '@/database/queries/user';
import {files} from '@/platform/files';
import {testDevice} from '@/platform/testing';

import {autoUpdateTimezone, fetchMe, refetchCurrentUser, updateMe, uploadUserProfileImage} from './current_user';
import {setStatus} from './status';

test('fetchMe stores the user also when the status cannot be had, and keeps the stored one', async () => {
  const {serverUrl, database, server} = await signedInServer();
  await setStatus(serverUrl, {user_id: 'user', status: 'dnd', manual: true});
  server.as('alice').request('PUT', '/api/v4/users/me/patch', {nickname: 'Al'});
  server.answerWith(403, '/status');
  await fetchMe(serverUrl);
  expect((await getCurrentUser(database))?.toAPI()).toMatchObject({nickname: 'Al', status: 'dnd'});
});

test('fetchMe refuses an answer that is no user', async () => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(200, /users\/me$/, {body: {id: 'portal'}});
  expect(await fetchMe(serverUrl)).toEqual({error: new Error('User not found')});
});

test('refetchCurrentUser restores a missing id', async () => {
  const {serverUrl, database, operator} = await signedInServer();
  await setCurrentUserId(operator, '');
  expect(await refetchCurrentUser(serverUrl)).toEqual({currentUserId: 'user'});
  expect(await getCurrentUserId(database)).toBe('user');
});

test.each([
  {code: 200, isStored: true},
  {code: 403, isStored: false},
])('after an answer $code the profile and status are stored: $isStored', async ({code, isStored}) => {
  const {serverUrl, database, server} = await signedInServer();
  server.answerWith(code);
  await updateMe(serverUrl, {position: 'Cook'});
  await setStatus(serverUrl, {user_id: 'user', status: 'away', manual: true});
  const me = await getCurrentUser(database);
  expect([me?.position === 'Cook', me?.status === 'away']).toEqual([isStored, isStored]);
});

test.each([
  {name: 'a picture is stored', content: drawAvatar('alice'), result: {}},
  {
    name: 'a refusal is a failure',
    content: Buffer.from('no picture'),
    result: {error: expect.objectContaining({status_code: 400})},
  },
])('uploadUserProfileImage: $name', async ({content, result}) => {
  const {serverUrl, server} = await signedInServer();
  const path = `${files.cacheDir}/me.png`;
  await files.writeBytes(path, content);
  expect(await uploadUserProfileImage(serverUrl, path)).toEqual(result);
  expect(server.state.pictures.has('user')).toBe(!('error' in result));
});

test.each([
  {useAutomaticTimezone: 'true', automaticTimezone: 'Europe/Oslo', requests: 1, after: 'Asia/Tokyo'},
  {useAutomaticTimezone: 'true', automaticTimezone: 'Asia/Tokyo', requests: 0, after: 'Asia/Tokyo'},
  {useAutomaticTimezone: 'false', automaticTimezone: 'Europe/Oslo', requests: 0, after: 'Europe/Oslo'},
])('on a device in Tokyo, automatic $useAutomaticTimezone with $automaticTimezone ends in $after', async (row) => {
  const {requests, after, ...zones} = row;
  const timezone = {...zones, manualTimezone: 'UTC'};
  const {serverUrl, server} = await signedInServer({prepare: ({user}) => Object.assign(user('alice'), {timezone})});
  testDevice.facts.setTimeZone('Asia/Tokyo');
  await autoUpdateTimezone(serverUrl);
  expect(server.requests).toHaveLength(requests);
  expect(server.user('alice').timezone).toEqual({...timezone, automaticTimezone: after});
});
