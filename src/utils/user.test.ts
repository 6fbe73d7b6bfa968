import {aUser} from '@test/fixtures';
import {emptyServerDatabase, storeRows} from '@test/server_database';

import {QX_TABLES} from '@/constants/database';

import {getEmailInterval} from './notify_props';
import {
  displayGroupMessageName,
  displayUsername,
  getLastPictureUpdate,
  getUserCustomStatus,
  isCustomStatusExpired,
} from './user';
import {filterProfilesMatchingTerm} from './user_search';

const nameless = {username: 'ann', first_name: '', last_name: '', nickname: ''};

test.each([
  [aUser({...nameless, first_name: 'Ann', last_name: 'Lee', nickname: 'Annie'}), 'Ann Lee'],
  [aUser({...nameless, nickname: 'Annie'}), 'Annie'],
  [aUser({...nameless, first_name: ' ', nickname: 'Annie'}), 'ann'],
  [aUser({...nameless, first_name: 'Ann\u202e', last_name: 'Lee'}), 'Ann Lee'],
  [aUser({...nameless, nickname: '\u202e'}), 'ann'],
  [undefined, 'Someone'],
])('user %# is called by the best name', (user, name) => {
  expect(displayUsername(user, 'en')).toBe(name);
});

test("a stored user reads like a server's", async () => {
  const users = (await emptyServerDatabase()).table(QX_TABLES.SERVER.USER);
  const [stored] = await storeRows(users, {
    lastName: 'Bot',
    isBot: true,
    lastPictureUpdate: 1,
    props: {bot_last_icon_update: 7},
  });
  const raw = aUser({...nameless, last_name: 'Bot', is_bot: true, last_picture_update: 1, bot_last_icon_update: 7});
  for (const user of [stored, raw]) {
    expect([displayUsername(user), getLastPictureUpdate(user)]).toEqual(['Bot', 7]);
  }
});

test('a group conversation is named after the others, numbers in order', () => {
  const users = ['agent10', 'me', 'agent2'].map((id) => aUser({...nameless, id, username: id}));
  expect(displayGroupMessageName(users, 'en', 'me')).toBe('agent2, agent10');
});

test.each([
  [undefined, true],
  ['{broken', true],
  [{duration: '', expires_at: '2000-01-01T00:00:00Z'}, false],
  [{duration: 'today', expires_at: '2000-01-01T00:00:00Z'}, true],
  [{duration: 'today', expires_at: 'soon'}, true],
  ['{"duration":"today","expires_at":{"toString":1}}', true],
  ['{"duration":"today","expires_at":"2999-01-01T00:00:00Z"}', false],
  ['{"text":"a","duration":"date_and_time","expires_at":"+275760-09-13T00:00:00.000Z"}', true],
])('the custom status %j is expired: %p', (customStatus, isExpired) => {
  expect(isCustomStatusExpired({props: {customStatus}}, Date.now())).toBe(isExpired);
});

test('a custom status holds nothing but texts', () => {
  expect(getUserCustomStatus({props: {customStatus: '{"emoji":"smile","text":{"a":1}}'}})).toEqual({emoji: 'smile'});
});

test.each([
  [{username: 'al.jo'}, '@jo', true],
  [{username: 'al.jo'}, '.jo', true],
  [{last_name: 'Jones'}, 'JO', true],
  [{email: 'a@jolly.example'}, 'jo', true],
  [{first_name: 'Ann', last_name: 'Lee'}, 'ann l', true],
  [{username: 'banjo'}, 'jo', false],
])('a user with %j matches %p: %p', (fields, term, matches) => {
  expect(filterProfilesMatchingTerm([aUser({...nameless, ...fields})], term)).toHaveLength(Number(matches));
});

test.each([
  [false, true, 900, 0],
  [true, false, 900, 30],
  [true, true, 3600, 3600],
  [true, true, 0, 30],
  [true, true, 42, 900],
])('with e-mail %p and batching %p the interval %i counts as %i', (isEnabled, isBatching, stored, interval) => {
  expect(getEmailInterval(isEnabled, isBatching, stored)).toBe(interval);
});
