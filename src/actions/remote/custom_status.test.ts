import {signedInServer} from '@test/signed_in_server';

import {updateLocalCustomStatus} from '@/actions/local/custom_status';
import {getRecentCustomStatuses, getRecentReactions} from '@/database/queries/system';
import {queryAllUsers} from '@/database/queries/user';

import {removeRecentCustomStatus, updateCustomStatus} from './custom_status';

const lunch = {emoji: 'hamburger', text: 'Lunch', duration: 'one_hour', expires_at: '2030-01-01T13:00:00Z'};
const home = {emoji: 'house', text: 'At home', duration: ''};

test('each status stands once among the recent ones, the latest in front, also after clearing', async () => {
  const {serverUrl, database} = await signedInServer();
  const me = await queryAllUsers(database).find('user');
  const laterLunch = {...lunch, expires_at: '2030-01-02T13:00:00Z'};
  for (const status of [lunch, home, laterLunch, undefined]) {
    await updateLocalCustomStatus(serverUrl, me, status);
    expect(me.props?.customStatus).toEqual(status ?? {});
  }
  expect(await getRecentCustomStatuses(database)).toEqual([laterLunch, home]);
  expect(await getRecentReactions(database)).toEqual(['hamburger', 'house']);
});

test('a status without a duration is sent and stored without an end', async () => {
  const {serverUrl, database, server} = await signedInServer();
  const me = await queryAllUsers(database).find('user');
  const status = {...home, expires_at: lunch.expires_at};
  expect(await updateCustomStatus(serverUrl, status)).toEqual({});
  await updateLocalCustomStatus(serverUrl, me, status);
  expect([server.received[0].body, me.props?.customStatus]).toEqual([home, home]);
});

test('a recent status is removed here even when the server refuses', async () => {
  const {serverUrl, database, server} = await signedInServer();
  await updateLocalCustomStatus(serverUrl, await queryAllUsers(database).find('user'), lunch);
  server.answerWith(403);
  expect(await removeRecentCustomStatus(serverUrl, lunch)).toHaveProperty('error');
  expect(await getRecentCustomStatuses(database)).toEqual([]);
});
