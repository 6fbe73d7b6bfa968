import {signedInServer} from '@test/signed_in_server';

import {updateLocalCustomStatus} from '@/actions/local/custom_status';
import {getCurrentUser} from '@/database/queries/user';
import {getUserCustomStatus} from '@/utils/user';

import {saveCustomStatus} from './save';

const LUNCH = {emoji: 'hamburger', text: 'Lunch', duration: 'one_hour'};
const RUNNING = {...LUNCH, expires_at: '2999-01-01T00:00:00.000Z'};
const ENDED = {...LUNCH, expires_at: '2001-01-01T00:00:00.000Z'};
const TEXT = {emoji: '', text: ' Away ', duration: 'today'};

test.each([
  {name: 'an unchanged status is not sent', before: RUNNING, draft: LUNCH, sent: [], after: RUNNING},
  {
    name: 'an expired one can be chosen again',
    before: ENDED,
    draft: LUNCH,
    sent: ['PUT'],
    after: {...LUNCH, expires_at: expect.not.stringMatching(/^2001/)},
  },
  {name: 'an emptied one is cleared', before: RUNNING, draft: {...TEXT, text: ''}, sent: ['DELETE'], after: {}},
  {
    name: 'an old server gets no end',
    isOld: true,
    draft: TEXT,
    sent: ['PUT'],
    after: {emoji: 'speech_balloon', text: 'Away', duration: ''},
  },
  {name: 'a refused one is not stored', code: 403, before: RUNNING, draft: TEXT, sent: ['PUT'], after: RUNNING},
])('$name', async ({before, draft, isOld, code = 200, sent, after}) => {
  const {serverUrl, database, server} = await signedInServer();
  const user = (await getCurrentUser(database))!;
  await updateLocalCustomStatus(serverUrl, user, before);
  server.answerWith(code);
  const result = await saveCustomStatus(
    {...draft, expiresAt: ''},
    {serverUrl, user, isExpirySupported: !isOld, locale: 'en'},
  );
  expect('error' in result).toBe(code !== 200);
  expect(server.requests).toEqual(sent.map((method) => `${method} /api/v4/users/me/status/custom`));
  expect(getUserCustomStatus(user)).toEqual(after);
});
