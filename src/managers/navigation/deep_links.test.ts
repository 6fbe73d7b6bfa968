import {answerAlert} from '@test/alerts';
import {startScriptedServer} from '@test/scripted_server';
import {signedInServer, unknownServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {openDatabases} from '@/database/manager/open_databases';
import {getCurrentChannel} from '@/database/queries/channel';
import {SnackBarStore} from '@/managers/snack_bar';
import type {ManagedConfig} from '@/platform/device_gates';
import {testDevice} from '@/platform/testing';
import type {Subscription} from '@/platform/types';
import {getIntlShape} from '@/utils/intl';
import {delay} from '@/utils/promises';
import {openLink} from '@/utils/url/open_link';

import {listenForLinks} from './deep_links';
import {connectRouter} from './root';

const ID = 'a'.repeat(26);

let subscriptions: Subscription[];

beforeEach(() => {
  testDevice.router.setStack('(home)');
  subscriptions = [connectRouter(testDevice.router.port), listenForLinks()];
});

afterEach(() => subscriptions.forEach((subscription) => subscription.remove()));

test.each([
  {path: 'channels/not-joined', name: 'not-joined'},
  {path: 'messages/@bob', name: 'other__user'},
])('a link to $path opens that channel', async ({path, name}) => {
  const {serverUrl, database, server} = await signedInServer();
  server.addChannel({name: 'not-joined', members: ['bob']});
  testDevice.links.deliver(`${serverUrl}/_redirect/${path}`);
  await waitFor(async () => expect((await getCurrentChannel(database))?.name).toBe(name));
});

test.each([
  {link: `OWN/team/pl/${ID}`, route: '/(authenticated)/permalink'},
  {link: 'https://elsewhere.example/team/channels/x', route: '/(modals)/(add-server)'},
])('$link opens $route above what is open', async ({link, route}) => {
  const {serverUrl} = await signedInServer();
  testDevice.router.setStack('(home)', 'mentions', 'user_profile');
  testDevice.links.deliver(link.replace('OWN', serverUrl));
  await waitFor(() => expect(testDevice.router.moves()).toMatchObject([{pathname: expect.stringContaining(route)}]));
});

test("a pressed link to a foreign page opens there, though its address looks like a channel's", async () => {
  const {serverUrl} = await signedInServer();
  const page = 'https://elsewhere.example/docs/messages/intro';
  await openLink(page, serverUrl, getIntlShape());
  expect(testDevice.links.opened).toEqual([page]);
  expect(testDevice.router.moves()).toEqual([]);
});

test.each([
  {link: 'OWN/team/messages/@nobody', text: 'The user specified is unknown.'},
  {link: 'OWN/_redirect/channels/nowhere', text: 'This link belongs to a deleted channel'},
  {link: `OWN/login/one_time_link?t=${'t'.repeat(64)}`, text: 'You are already logged in'},
  {link: `OWN/tactoras/runs/${ID}/retrospective`, text: 'To fill the Run Retrospective'},
  {link: 'OWN/login/one_time_link?t=short', text: 'This link you are trying to open is invalid.'},
])('$link is refused with a reason, and a sign-in callback is left alone', async ({link, text}) => {
  const {serverUrl} = await signedInServer();
  testDevice.links.deliver('tavrinelle-auth://callback?token=secret');
  testDevice.links.deliver(link.replace('OWN', serverUrl));
  await waitFor(() => expect(testDevice.alerts.current()?.message).toContain(text));
  expect(testDevice.router.moves()).toEqual([]);
});

test.each([
  {path: 'messages/@bob', route: '/channels/direct', status: 403},
  {path: 'messages/@carol', route: '/users/usernames', status: 502},
  {path: 'channels/not-joined', route: '/channels/name/not-joined', status: 502},
])('a link to $path tells the failure $status, and does not call the place unknown', async ({path, route, status}) => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(status, route);
  testDevice.links.deliver(`${serverUrl}/_redirect/${path}`);
  await waitFor(() => expect(SnackBarStore.get()).toMatchObject({error: {status_code: status}}), {timeout: 15_000});
  expect(testDevice.alerts.current()).toBeUndefined();
});

test('a link to a server whose stored data cannot be read says so, and offers no second sign-in', async () => {
  const {serverUrl} = await signedInServer();
  openDatabases.serverDatabases.delete(serverUrl);
  testDevice.links.deliver(`${serverUrl}/team/channels/channel`);
  await waitFor(() => expect(testDevice.alerts.current()?.title).toBe('This server cannot be opened'));
  expect(testDevice.router.moves()).toEqual([]);
});

const TOKEN = 't'.repeat(64);

async function openOneTimeLink({by}: {by?: string} = {}) {
  const server = await unknownServer();
  server.state.signInLinks.set(TOKEN, 'user');
  testDevice.router.setStack('(unauthenticated)', 'server');
  testDevice.links.deliver(`${by ?? server.url}/login/one_time_link?t=${TOKEN}`);
  return server;
}

test('a one-time link signs in after a question, and leads from the sign-in screen to home', async () => {
  const server = await openOneTimeLink();
  expect((await answerAlert('Log in')).message).toContain(new URL(server.url).host);
  const home = {kind: 'replace', pathname: '/(authenticated)/(home)/channel_list'};
  await waitFor(() => expect(testDevice.router.moves()).toMatchObject([home]));
});

test('a one-time link that leads on to another host asks about that one, too', async () => {
  const shown = await startScriptedServer();
  const server = await openOneTimeLink({by: shown.url});
  shown.replyWith({status: 302, headers: {Location: server.url}});
  expect((await answerAlert('Log in')).message).toContain(new URL(shown.url).host);
  expect((await answerAlert('Cancel')).message).toContain(new URL(server.url).host);
  await delay(50);
  expect(testDevice.alerts.current()).toBeUndefined();
  expect(server.state.signInLinks.has(TOKEN)).toBe(true);
  await shown.stop();
});

test.each<{name: string; managed: ManagedConfig; button: string}>([
  {name: 'the user says no', managed: {}, button: 'Cancel'},
  {
    name: 'the device is locked to another server',
    managed: {allowOtherServers: 'false', serverUrl: 'https://firm.example'},
    button: 'OK',
  },
])('a one-time link asks nothing of its server when $name', async ({managed, button}) => {
  testDevice.gates.setManagedConfig(managed);
  const server = await openOneTimeLink();
  await answerAlert(button);
  await delay(50);
  expect(server.requests).toEqual([]);
  expect(testDevice.alerts.current()).toBeUndefined();
});
