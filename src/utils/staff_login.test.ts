import {unknownServer} from '@test/signed_in_server';

import {LocalConfig} from '@/constants/local_config';
import {CALLBACK_URL} from '@/constants/staff_login';
import {testDevice} from '@/platform/testing';

import {parseStaffLoginCallback, redeemStaffTicket} from './staff_login';

afterEach(jest.restoreAllMocks);

test.each([
  ['state=s&ticket=t%2B1', {kind: 'ticket', ticket: 't+1'}],
  ['ticket=t', {kind: 'error', reason: 'state'}],
  ['state=old&error=no', {kind: 'error', reason: 'state'}],
  ['state=s&error=no&ticket=t', {kind: 'error', reason: 'denied', message: 'no'}],
  ['state=s&error=no&error_description=Not+staff', {kind: 'error', reason: 'denied', message: 'Not staff'}],
  ['state=s&error=&ticket=', {kind: 'error', reason: 'missing'}],
])('the callback %s is read as %j', (query, reading) => {
  expect(parseStaffLoginCallback(`${CALLBACK_URL}?${query}`, 's')).toEqual(reading);
});

test.each([
  [200, {token: 't', csrf: 'c'}, {ok: true, token: 't', csrf: 'c'}],
  [200, {token: 't'}, {ok: false, message: ''}],
  [403, {token: 't', csrf: 'c', error: 'Expired'}, {ok: false, message: 'Expired'}],
  [200, Buffer.from('<html>'), {ok: false, message: ''}],
])('a ticket answered with %i and %j gives %j', async (status, body, redemption) => {
  const server = await unknownServer();
  server.answerWith(status, undefined, {body});
  expect(await redeemStaffTicket(`${server.url}//`, 'ticket', 'verifier')).toEqual(redemption);
  expect(server.requests).toEqual(['POST /plugins/vn.vesk.chat/api/v1/login/ticket']);
});

test.each([
  ['', '', true],
  ['HTTP://HERE/', '', true],
  ['https://HERE', '', false],
  ['https://firm.example', '', false],
  ['https://firm.example', 'http://HERE', true],
  ['http://HERE', 'https://firm.example', false],
])("where the build names '%s' and the device's owner '%s', a ticket is sent: %s", async (build, owner, isSent) => {
  const server = await unknownServer();
  const named = (url: string) => url.replace('HERE', new URL(server.url).host);
  jest.replaceProperty(LocalConfig, 'DefaultServerUrl', named(build));
  testDevice.gates.setManagedConfig({serverUrl: named(owner)});
  await redeemStaffTicket(server.url, 'ticket', 'verifier');
  expect(server.requests).toHaveLength(isSent ? 1 : 0);
});
