import {emptyServerDatabase, storeRows} from '@test/server_database';
import {emissionsOf} from '@test/streams';

import {prepareCommonSystemValues, setCurrentChannelId} from '@/actions/local/system';
import {ServerDataOperator} from '@/database/operator/server';

import {
  getCommonSystemValues,
  getDisconnectedSince,
  observeLastDismissedAnnouncement,
  observeLastUnreadChannelId,
} from './system';
import {asSystemText} from './system_value';

test('a new database has empty ids, and no time where 0 would be one', async () => {
  const database = await emptyServerDatabase();
  expect(Object.values(await getCommonSystemValues(database))).toEqual(['', '', '', '']);
  expect(await getDisconnectedSince(database)).toBeUndefined();
});

test('the last unread channel gives way to the current one when it is cleared', async () => {
  const operator = new ServerDataOperator(await emptyServerDatabase());
  const shown = await emissionsOf(observeLastUnreadChannelId(operator.database));
  await operator.database.write(await prepareCommonSystemValues(operator, {lastUnreadChannelId: 'unread'}));
  await setCurrentChannelId(operator, 'current');
  expect(shown.at(-1)).toBe('unread');

  await operator.database.write(await prepareCommonSystemValues(operator, {lastUnreadChannelId: ''}));
  await getCommonSystemValues(operator.database);
  expect(shown.at(-1)).toBe('current');
});

test.each(['2024', '1.50', '{"a": [1, 2]}', 'null', 'Hello'])('the dismissed text %s is known again', async (text) => {
  const database = await emptyServerDatabase();
  await storeRows(database.table('System'), {id: 'LAST_DISMISSED_BANNER', value: text});
  expect(await emissionsOf(observeLastDismissedAnnouncement(database))).toEqual([asSystemText(text)]);
});

test('a text that looks like a number is still a text', async () => {
  const database = await emptyServerDatabase();
  await storeRows(database.table('System'), {id: 'LAST_DISMISSED_BANNER', value: '2024'});
  expect(await emissionsOf(observeLastDismissedAnnouncement(database))).toEqual(['2024']);
});
