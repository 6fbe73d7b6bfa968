import {publish} from '@chat_server/state/events';
import {hearEvents} from '@test/events';
import {signedInServer} from '@test/signed_in_server';
import {emissionsOf} from '@test/streams';

import {setCurrentChannelId} from '@/actions/local/system';
import {fetchChannelBindings, fetchThreadBindings} from '@/actions/slots';
import {AppBindingLocations} from '@/constants/app';
import {APPS_PLUGIN_ID} from '@/constants/plugins';

import {getBindings, isAppsEnabled, observeBindings, refreshAppBindings} from './bindings';

const {CHANNEL_HEADER_ICON, COMMAND} = AppBindingLocations;
const BINDINGS = 'GET /plugins/com.tavrinelle.apps/api/v1/bindings';

const withApps = (isAllowed = 'true', currentChannelId = 'channel') =>
  signedInServer({config: {FeatureFlagAppsEnabled: isAllowed}, currentChannelId});

const offer = (label: string) => [
  {location: COMMAND, bindings: [{app_id: 'app', label, location: label, submit: {path: '/run'}}]},
];

test('a refusal hides what apps offer until the next synchronisation, and an outage does not', async () => {
  const {serverUrl, server} = await withApps();
  const entries = await emissionsOf(observeBindings(serverUrl, CHANNEL_HEADER_ICON));
  await fetchChannelBindings(serverUrl, 'channel');
  server.answerWith(502, BINDINGS, {times: 4});
  await fetchChannelBindings(serverUrl, 'channel');
  expect(entries.at(-1)).toHaveLength(3);
  server.answerWith(403, BINDINGS, {times: 1});
  await fetchChannelBindings(serverUrl, 'channel');
  expect(await isAppsEnabled(serverUrl)).toBe(false);
  expect(entries.at(-1)).toEqual([]);
  await refreshAppBindings(serverUrl);
  expect(entries.at(-1)?.map(({label}) => label)).toEqual(['Add a task', 'Plan a meeting', 'Show tasks']);
});

test('of a menu within a menu, the entries that can be pressed show', async () => {
  const {serverUrl, server} = await withApps();
  const entry = (label: string, more: object) => ({app_id: 'app', label, location: label, ...more});
  const [open, close] = ['open', 'close'].map((label) => entry(label, {submit: {path: '/run'}}));
  const body = [{location: CHANNEL_HEADER_ICON, bindings: [entry('doors', {bindings: [open]}), close]}];
  server.answerWith(200, BINDINGS, {body});
  await fetchChannelBindings(serverUrl, 'channel');
  const [entries] = await emissionsOf(observeBindings(serverUrl, CHANNEL_HEADER_ICON));
  expect(entries.map(({label}) => label)).toEqual(['open', 'close']);
});

test('a menu gets no more entries than it may cost to draw', async () => {
  const {serverUrl, server} = await withApps();
  const bindings = Array.from({length: 5000}, (_, index) => ({app_id: 'a', label: `${index}`, submit: {path: '/run'}}));
  server.answerWith(200, BINDINGS, {body: [{location: CHANNEL_HEADER_ICON, bindings}]});
  await fetchChannelBindings(serverUrl, 'channel');
  const [entries] = await emissionsOf(observeBindings(serverUrl, CHANNEL_HEADER_ICON));
  expect(entries).toHaveLength(200);
});

test('a server without apps is not asked', async () => {
  const {serverUrl, server} = await withApps('false');
  await Promise.all([fetchChannelBindings(serverUrl, 'channel'), refreshAppBindings(serverUrl)]);
  expect(server.requests).toEqual([]);
});

test('before a channel is open, apps are not asked for what they offer there', async () => {
  const {serverUrl, server} = await withApps('true', '');
  await refreshAppBindings(serverUrl);
  expect(server.requests).toEqual([]);
  expect(await isAppsEnabled(serverUrl)).toBe(true);
});

test('what apps offer outlasts a synchronisation while no channel is open', async () => {
  const {serverUrl, operator} = await withApps();
  const entries = await emissionsOf(observeBindings(serverUrl, CHANNEL_HEADER_ICON));
  await fetchChannelBindings(serverUrl, 'channel');
  await setCurrentChannelId(operator, '');
  await refreshAppBindings(serverUrl);
  expect(entries.at(-1)).toHaveLength(3);
});

test('what apps offer comes and goes with their plugin', async () => {
  const {serverUrl, server} = await withApps();
  const entries = await emissionsOf(observeBindings(serverUrl, CHANNEL_HEADER_ICON));
  const lift = server.answerWith(404, BINDINGS);
  const manifest = {id: APPS_PLUGIN_ID};
  await hearEvents(server, () => publish(server.state, 'plugin_disabled', {manifest}));
  expect(await isAppsEnabled(serverUrl)).toBe(false);
  lift();
  await hearEvents(server, () => publish(server.state, 'plugin_enabled', {manifest}));
  expect(entries.at(-1)).toHaveLength(3);
});

test('a late answer for the channel that was left changes nothing', async () => {
  const {serverUrl, server} = await withApps();
  server.answerWith(200, 'channel_id=channel', {body: offer('new')});
  const release = server.stall('channel_id=town-square');
  const late = fetchChannelBindings(serverUrl, 'town-square');
  await server.waitForRequest(BINDINGS);
  await fetchChannelBindings(serverUrl, 'channel');
  release();
  await late;
  expect(getBindings(serverUrl, COMMAND).map(({label}) => label)).toEqual(['new']);
});

test('a thread has what apps offer in its own channel', async () => {
  const {serverUrl, server} = await withApps();
  server.answerWith(200, 'channel_id=town-square', {body: offer('other')});
  await fetchChannelBindings(serverUrl, 'channel');
  await fetchThreadBindings(serverUrl, 'channel');
  expect(server.requests).toHaveLength(1);
  expect(getBindings(serverUrl, COMMAND, 'thread')).toEqual(getBindings(serverUrl, COMMAND));
  await fetchThreadBindings(serverUrl, 'town-square');
  expect(getBindings(serverUrl, COMMAND, 'thread').map(({label}) => label)).toEqual(['other']);
});
