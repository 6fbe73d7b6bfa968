import {signedInServer} from '@test/signed_in_server';

import {ServerErrors} from '@/constants/server_errors';
import {getIntlShape} from '@/utils/intl';

import {inviteeKey, type InviteOutcome, sendGuestInvites, sendMembersInvites} from './invite';

const TEAM = {id: 'team', displayName: 'Crew'};
const intl = getIntlShape('en');

async function withOutsiders() {
  const {serverUrl, server} = await signedInServer();
  const outsider = server.addUser({id: 'outsider', username: 'carol', teamIds: []});
  const guest = server.addUser({id: 'guest', username: 'dave', roles: 'system_guest', teamIds: []});
  return {serverUrl, server, outsider, guest, member: server.user('bob')};
}

function told(result: {outcomes: InviteOutcome[]} | {error: unknown}) {
  return 'error' in result
    ? 'failed'
    : result.outcomes.map(({invitee, isSent, reason}) => [inviteeKey(invitee), isSent, reason]);
}

test('only those who can become members are added, and addresses get a mail', async () => {
  const {serverUrl, outsider, guest, member} = await withOutsiders();
  const result = await sendMembersInvites(serverUrl, TEAM, ['eve@x.example', guest, member, outsider], false, intl);
  expect(told(result)).toEqual([
    ['guest', false, 'Contact your admin to make this guest a full member'],
    ['other', false, 'This person is already a team member'],
    ['outsider', true, 'Invited as a member of Crew'],
    ['eve@x.example', true, 'An invitation email has been sent'],
  ]);
});

test.each([
  {isAdmin: true, reason: 'SMTP is not configured in System Console'},
  {isAdmin: false, reason: 'No mail'},
])('a failed address is known in any letter case (admin: $isAdmin)', async ({isAdmin, reason}) => {
  const {serverUrl, server} = await signedInServer();
  const error = {id: ServerErrors.SEND_EMAIL_WITH_DEFAULTS_ERROR, message: 'No mail'};
  server.answerWith(200, '/invite/email', {body: [{email: 'eve@x.example', error}]});
  const result = await sendMembersInvites(serverUrl, TEAM, ['Eve@x.example'], isAdmin, intl);
  expect(told(result)).toEqual([['eve@x.example', false, reason]]);
});

test.each(['/members/ids', '/members/batch', '/invite/email'])('inviting members fails with %s', async (request) => {
  const {serverUrl, server, outsider} = await withOutsiders();
  server.answerWith(403, request);
  expect(told(await sendMembersInvites(serverUrl, TEAM, [outsider, 'eve@x.example'], false, intl))).toBe('failed');
});

test.each([
  {selectedChannels: ['channel'], outcome: [true, 'This guest has been added to the team and 1 channel.']},
  {selectedChannels: ['gone', 'channel'], outcome: [false, 'Unable to add user to 1 channel']},
])('each invited guest has an outcome of their own, with $selectedChannels', async ({selectedChannels, outcome}) => {
  const {serverUrl, server, guest, member} = await withOutsiders();
  server.answerWith(200, '/invite-guests/email', {body: []});
  const options = {selectedChannels, includeCustomMessage: false, customMessage: '', guestMagicLink: false};
  expect(told(await sendGuestInvites(serverUrl, 'team', [member, guest, 'eve@x.example'], options, intl))).toEqual([
    ['other', false, expect.stringContaining('already a member of the workspace')],
    ['guest', ...outcome],
    ['eve@x.example', false, 'Failed to send email invitation'],
  ]);
});
