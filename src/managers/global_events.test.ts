import {answerAlert} from '@test/alerts';
import {connectedServer} from '@test/connected_server';
import {signedInServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {handleReconnect} from '@/actions/remote/sync/reconnect';
import {handleWebSocketEvent} from '@/actions/websocket/dispatcher';
import {getPostById} from '@/database/queries/post';
import {NavigationStore} from '@/managers/navigation/store';
import {SnackBarStore} from '@/managers/snack_bar';
import * as slots from '@/managers/websocket/slots';
import {events} from '@/platform/events';
import {control} from '@/platform/sqlite/driver.sim';
import {testDevice} from '@/platform/testing';
import {getErrorMessage} from '@/utils/errors';
import {getIntlShape} from '@/utils/intl';
import {delay} from '@/utils/promises';

import {errorHandler} from './crash/error_handler';
import {GlobalEventHandler} from './global_events';

const SETTLING_MS = 50;

beforeEach(() => GlobalEventHandler.init());

test.each([
  {serverVersion: '9.10.5.123.abc', asks: true},
  {serverVersion: '9.11.0-rc1', asks: true},
  {serverVersion: '9.11.0', asks: false},
  {serverVersion: '10.0.0', asks: false},
  {serverVersion: 'dev', asks: false},
])('a server of version $serverVersion must be upgraded: $asks', ({serverVersion, asks}) => {
  jest.useFakeTimers();
  events.emit('SERVER_VERSION_CHANGED', {serverUrl: `https://${serverVersion}.example`, serverVersion});
  jest.runAllTimers();
  jest.useRealTimers();
  expect(testDevice.alerts.current()?.title).toBe(asks ? 'Server upgrade required' : undefined);
});

test('a server that names another old version with each answer shows one alert', async () => {
  const {serverUrl} = await signedInServer();
  for (const serverVersion of ['1.0.0', '1.0.1', '1.0.0']) {
    events.emit('SERVER_VERSION_CHANGED', {serverUrl, serverVersion});
  }
  await answerAlert('OK');
  expect(testDevice.alerts.current()).toBeUndefined();
});

test('a full device is told, and what came meanwhile is there once it has room again', async () => {
  const config = {CollapsedThreads: 'disabled'};
  const {server, database} = await connectedServer({config, currentChannelId: 'channel'});
  NavigationStore.updateFromNavigationState({routes: [{name: 'channel'}]});
  slots.handleReconnect.fill(handleReconnect);
  slots.handleWebSocketEvent.fill(handleWebSocketEvent);
  control.setFull(true);
  const release = server.stall();
  const {id} = server.as('bob').post('channel', 'hello');

  await waitFor(() =>
    expect(getErrorMessage(SnackBarStore.get()?.error, getIntlShape('en'))).toMatch(/no storage left/),
  );
  expect(await getPostById(database, id)).toBeUndefined();
  control.setFull(false);
  release();
  await waitFor(async () => expect(await getPostById(database, id)).toBeDefined());
});

test.each([
  {error: new Error('broken'), isFatal: true, offers: true},
  {error: new Error('broken'), isFatal: false, offers: false},
  {error: 'broken', isFatal: true, offers: false},
])('an uncaught $error (fatal: $isFatal) is logged, and offers a relaunch: $offers', ({error, isFatal, offers}) => {
  errorHandler(error, isFatal);
  expect(testDevice.logs.lines('error')).toEqual([`broken ${isFatal}`]);
  expect(testDevice.alerts.current()?.buttons[0].text).toBe(offers ? 'Relaunch' : undefined);
});

test('a new text size starts the app anew, also where no page shows, but neither during a call nor over a form', async () => {
  const isInCall = jest.fn(() => true);
  slots.isInCall.fill(isInCall);
  const open = (name: string) => NavigationStore.updateFromNavigationState({routes: [{name}]});
  open('channel');
  testDevice.facts.setTextSize(1.3);
  open('edit_post');
  isInCall.mockReturnValue(false);
  testDevice.facts.setTextSize(1.5);
  await delay(SETTLING_MS);
  expect(testDevice.runtime.recorded().reloads).toEqual([]);
  open('channel');
  await waitFor(() => expect(testDevice.runtime.recorded().reloads).toHaveLength(1));
  NavigationStore.reset();
  testDevice.facts.setTextSize(1);
  await waitFor(() => expect(testDevice.runtime.recorded().reloads).toHaveLength(2));
});
