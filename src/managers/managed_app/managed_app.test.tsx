import {answerAlert} from '@test/alerts';
import {leaveAppFor, startGates, uncovered} from '@test/gates';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, screen, waitFor} from '@testing-library/react-native';
import {Text} from 'react-native';

import {GateCover} from '@/components/gate_cover';
import {PROMPT_AUTH_AFTER} from '@/constants/device_gates';
import {isCovered, setGateClosed} from '@/managers/security/cover';
import {testDevice} from '@/platform/testing';

import {applyServerLock} from './server_lock';

const {gates} = testDevice;
const PIN = {inAppPinCode: 'true', vendor: 'Owner'};

test('an interrupted prompt offers no other server, and the gate stays until it is passed', async () => {
  await signedInServer();
  gates.setManagedConfig(PIN);
  gates.answerNextPrompts('Cancelled', 'Failed');
  expect(await startGates()).toBe(true);

  expect(await answerAlert('Retry')).toMatchObject({title: 'Blocked by Owner', buttons: ['Exit', 'Retry']});
  await waitFor(() => expect(testDevice.runtime.recorded().hasExited).toBe(true));
  expect(isCovered.get()).toBe(true);

  leaveAppFor(1000);
  await uncovered();
  expect(gates.prompts).toHaveLength(3);
});

test('rules that change while the prompt shows do not ask twice', async () => {
  gates.setManagedConfig(PIN);
  await startGates();
  gates.setManagedConfig({...PIN, vendor: 'New owner'});
  await uncovered();
  expect(gates.prompts).toHaveLength(1);
});

test('two short absences are no long one', async () => {
  gates.setManagedConfig(PIN);
  await startGates();
  await uncovered();
  leaveAppFor(PROMPT_AUTH_AFTER - 1000);
  leaveAppFor(PROMPT_AUTH_AFTER - 1000);
  expect(isCovered.get()).toBe(false);
});

test('a short absence asks nothing, unless the screen lock has gone', async () => {
  gates.setManagedConfig(PIN);
  await startGates();
  await uncovered();
  leaveAppFor(1000);
  expect(isCovered.get()).toBe(false);

  gates.setSecured(false);
  leaveAppFor(1000);
  expect((await answerAlert('Exit')).message).toBe('This device must be secured with a screen lock to use Owner.');
  expect(isCovered.get()).toBe(true);
  expect(gates.prompts).toHaveLength(1);

  gates.setSecured(true);
  await waitFor(() => expect(testDevice.runtime.recorded().hasExited).toBe(true));
  leaveAppFor(1000);
  await uncovered();
});

test('a rooted device is blocked without a prompt, for as long as the rule stands', async () => {
  gates.setRooted(true);
  gates.setManagedConfig({...PIN, jailbreakProtection: 'true', blurApplicationScreen: 'true'});
  await startGates();

  expect((await answerAlert('Exit')).buttons).toEqual(['Exit']);
  expect(isCovered.get()).toBe(true);
  expect(gates).toMatchObject({prompts: [], isCaptureBlocked: true});

  gates.setManagedConfig({jailbreakProtection: 'TRUE'});
  await uncovered();
});

test('what lies under the cover is out of reach, for the back key too', async () => {
  renderInApp(
    <GateCover>
      <Text>secret</Text>
    </GateCover>,
  );
  await act(async () => setGateClosed('server', true));
  expect(screen.queryByText('secret')).toBeNull();
  expect(testDevice.backButton.press()).toBe(true);

  await act(async () => setGateClosed('server', false));
  expect(screen.getByText('secret')).toBeVisible();
});

const LOCKED = {allowOtherServers: 'false', serverUrl: 'https://build.example'};

test.each<[Record<string, string>, boolean, Record<string, string>]>([
  [{}, false, {}],
  [{}, true, {...LOCKED, serverName: 'Build'}],
  [{serverName: 'Owner'}, true, {...LOCKED, serverName: 'Owner'}],
  [{serverUrl: 'https://owner.example'}, true, {serverUrl: 'https://owner.example'}],
])('with %j, and the build selecting its server: %s, the lock is %j', (managed, AutoSelectServerUrl, expected) => {
  const build = {AutoSelectServerUrl, DefaultServerUrl: LOCKED.serverUrl, DefaultServerName: 'Build'};
  expect(applyServerLock(managed, build)).toEqual(expected);
});
