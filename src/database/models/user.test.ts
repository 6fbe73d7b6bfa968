import {emptyServerDatabase, storeRows} from '@test/server_database';

import {QX_TABLES} from '@/constants/database';
import type {Database} from '@/database/records/database';
import type {UserNotifyProps} from '@/types/user';

let database: Database;
beforeEach(async () => {
  database = await emptyServerDatabase();
});
afterEach(() => database.close());

async function storeLinh(notifyProps: UserNotifyProps | null) {
  const [user] = await storeRows(database.table(QX_TABLES.SERVER.USER), {
    username: 'linh',
    firstName: 'Linh',
    notifyProps,
  });
  return user;
}

test.each([
  {notifyProps: null, keys: []},
  {notifyProps: {}, keys: ['@linh']},
  {notifyProps: {mention_keys: 7 as never}, keys: ['@linh']},
  {notifyProps: {mention_keys: true as never}, keys: ['true', '@linh']},
  {notifyProps: {mention_keys: '@linh, tea', first_name: 'false', channel: 'false'}, keys: ['@linh', ' tea']},
  {notifyProps: {mention_keys: 'tea,,'}, keys: ['tea', '@linh']},
  {
    notifyProps: {mention_keys: 'tea,rice', first_name: 'true', channel: 'true'},
    keys: ['tea', 'rice', 'Linh', '@channel', '@all', '@here', '@linh'],
  },
])('with $notifyProps a user is mentioned by $keys', async ({notifyProps, keys}) => {
  const user = await storeLinh(notifyProps);
  expect(user.mentionKeys.map(({key}) => key)).toEqual(keys);
});

test("a user's own keys leave the channel-wide ones out, and only the first name heeds case", async () => {
  const user = await storeLinh({first_name: 'true', channel: 'true'});
  expect(user.userMentionKeys).toEqual([{key: 'Linh', caseSensitive: true}, {key: '@linh'}]);
});

test('highlight keys are trimmed, and empty ones dropped', async () => {
  const user = await storeLinh({highlight_keys: ' tea , ,green rice'});
  expect(user.highlightKeys).toEqual([{key: 'tea'}, {key: 'green rice'}]);
});

test("a user in the server's form has no time zone or remote id unless one is stored", async () => {
  const raw = (await storeLinh(null)).toAPI();
  expect(raw.notify_props).toEqual({});
  expect(raw).not.toHaveProperty('timezone');
  expect(raw).not.toHaveProperty('remote_id');
});
