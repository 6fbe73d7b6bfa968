import {type ScriptedServer, startScriptedServer} from '@test/scripted_server';

import {HOUR} from '@/constants/durations';
import {testDevice} from '@/platform/testing';

import {clientErrorEventHandler} from './certificate_errors';
import {NetworkManager} from './network_manager';

let server: ScriptedServer;

beforeEach(async () => {
  testDevice.reset();
  server = await startScriptedServer();
});
afterEach(() => {
  jest.useRealTimers();
  return server.stop();
});

test('dropping a server ends the requests of a client that was replaced, too', async () => {
  server.replyWith('stall');
  const first = await NetworkManager.createClient(server.url);
  const outcome = first.doFetch('/x', {method: 'get'}).catch((error: unknown) => error);
  await server.nextRequest();
  const second = await NetworkManager.createClient(server.url);
  await NetworkManager.makeClient(server.url);
  expect(NetworkManager.getClient(server.url)).toBe(second);

  NetworkManager.invalidateClient(server.url);
  expect(await outcome).toMatchObject({details: {message: 'cancelled'}});
  expect(() => NetworkManager.getClient(server.url)).toThrow(`${server.url} client not found`);
});

test.each<{name: string; managed: Record<string, string>; requests: number}>([
  {name: 'limits the wait for an answer', managed: {timeout: '300', useVPN: 'TRUE'}, requests: 1},
  {name: 'holds requests back until the VPN is there', managed: {timeoutVPN: '300', useVPN: 'true'}, requests: 0},
])("the device's owner $name", async ({managed, requests}) => {
  testDevice.gates.setManagedConfig(managed);
  testDevice.network.set({isConnected: false, isInternetReachable: false, type: 'none'});
  server.replyWith('stall');
  const client = await NetworkManager.makeClient(server.url);
  await expect(client.doFetch('/x', {method: 'get'})).rejects.toMatchObject({
    details: {message: 'The request timed out.'},
  });
  expect(server.received).toHaveLength(requests);
});

test('many requests that meet an invalid certificate give one alert, and a later one gives another', () => {
  const fail = () =>
    clientErrorEventHandler({serverUrl: 'https://chat.test:8065', errorCode: -299, errorDescription: ''});
  fail();
  fail();
  expect(testDevice.alerts.current()?.message).toContain('“chat.test”');
  testDevice.alerts.press('OK');
  expect(testDevice.alerts.current()).toBeUndefined();
  fail();
  expect(testDevice.alerts.current()).toBeDefined();
});

test('the pinning alert stays away for 23 hours after it was dismissed', () => {
  jest.useFakeTimers();
  const alertAfter = (ms: number) => {
    jest.advanceTimersByTime(ms);
    clientErrorEventHandler({serverUrl: server.url, errorCode: -298, errorDescription: 'Not pinned'});
    return testDevice.alerts.current()?.message;
  };
  expect(alertAfter(0)).toBe('Not pinned');
  alertAfter(HOUR);
  testDevice.alerts.press('Dismiss');
  expect(alertAfter(23 * HOUR - 1)).toBeUndefined();
  expect(alertAfter(1)).toBe('Not pinned');
});
