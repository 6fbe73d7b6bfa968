import {answerAlert} from '@test/alerts';
import {leaveAppFor, passTime, startGates, uncovered} from '@test/gates';
import {signedInServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {storeConfig} from '@/actions/local/config';
import {logout} from '@/actions/remote/session';
import {PROMPT_AUTH_AFTER} from '@/constants/device_gates';
import {DatabaseManager} from '@/database/manager';
import {getActiveServerUrl} from '@/database/queries/servers';
import {switchToServer} from '@/managers/session/switching';
import {testDevice} from '@/platform/testing';

import {SecurityManager} from '.';
import {isCovered} from './cover';

const {gates} = testDevice;
const BIOMETRICS = {MobileEnableBiometrics: 'true', SiteName: 'Vault'};

const alertShown = () => waitFor(() => expect(testDevice.alerts.current()).toBeDefined());

/** Alice is signed in to two servers, and has passed the gate of the vault. */
async function twoServers(inFront: 'vault' | 'open') {
  const open = await signedInServer();
  const vault = await signedInServer({config: {...BIOMETRICS, MobilePreventScreenCapture: 'true'}});
  await startGates();
  await uncovered();
  await switchToServer({open, vault}[inFront].serverUrl);
  gates.prompts.length = 0;
  return {open: open.serverUrl, vault: vault.serverUrl};
}

test.each([
  {config: {}, reasons: []},
  {config: BIOMETRICS, reasons: ['Secured by Vault']},
])('a start asks $reasons', async ({config, reasons}) => {
  await signedInServer({config});
  expect(await startGates()).toBe(reasons.length > 0);
  await uncovered();
  expect(gates.prompts.map(({reason}) => reason)).toEqual(reasons);
});

test.each([
  {
    obstacle: 'a wrong finger',
    arrange: () => gates.answerNextPrompts('Failed', 'Failed', 'Failed'),
    presses: ['Retry', 'Logout', 'Cancel'],
  },
  {
    obstacle: 'a cancelled prompt',
    arrange: () => gates.answerNextPrompts('Cancelled', 'Cancelled'),
    presses: ['Retry'],
  },
  {obstacle: 'no screen lock', arrange: () => gates.setSecured(false), presses: ['Go to settings']},
  {obstacle: 'a rooted device', arrange: () => gates.setRooted(true), presses: ['Logout', 'Cancel']},
])('after $obstacle, $presses does not lead in', async ({arrange, presses}) => {
  const {server} = await signedInServer({config: {...BIOMETRICS, MobileJailbreakProtection: 'true'}});
  server.drop();
  arrange();
  await startGates();
  for (const button of presses) {
    await answerAlert(button);
  }
  await alertShown();
  expect(testDevice.alerts.current()?.title).toBe('Blocked by Vault');
  expect(isCovered.get()).toBe(true);
});

test.each(['Logout', 'Switch server'])('"%s" leads from a blocked server to an open one', async (button) => {
  const {serverUrl} = await signedInServer();
  await signedInServer({config: BIOMETRICS});
  gates.answerNextPrompts('Failed');
  await startGates();

  expect((await answerAlert(button)).buttons).toEqual(['Retry', 'Logout', 'Switch server']);
  if (button === 'Logout') {
    await answerAlert('Log out');
  }
  await uncovered();
  expect(await getActiveServerUrl()).toBe(serverUrl);
  expect(gates.prompts).toHaveLength(1);
});

test.each([
  {away: PROMPT_AUTH_AFTER - 1000, asks: false},
  {away: PROMPT_AUTH_AFTER, asks: true},
  {away: -60_000, asks: true},
])('a return to the app after $away ms asks: $asks', async ({away, asks}) => {
  await twoServers('vault');
  leaveAppFor(away);
  expect(isCovered.get()).toBe(asks);
  await uncovered();
  expect(gates.prompts).toHaveLength(Number(asks));
});

test('switching back asks only after a while, and a refusal leaves the user where they are', async () => {
  const {open, vault} = await twoServers('open');
  expect(gates.isCaptureBlocked).toBe(false);
  await switchToServer(vault);
  expect(gates).toMatchObject({prompts: [], isCaptureBlocked: true});

  await switchToServer(open);
  passTime(PROMPT_AUTH_AFTER);
  gates.answerNextPrompts('Failed');
  await Promise.all([switchToServer(vault), answerAlert('Okay')]);
  expect(await getActiveServerUrl()).toBe(open);
  expect(isCovered.get()).toBe(false);
});

test.each<[string, (urls: {open: string; vault: string}) => Promise<unknown>]>([
  ['a notification', ({vault}) => DatabaseManager.setActiveServerDatabase(vault)],
  ['a logout of the server in front', ({open}) => logout(open)],
])('%s is no way around the gate', async (_, reachVault) => {
  const urls = await twoServers('open');
  passTime(PROMPT_AUTH_AFTER);
  gates.answerNextPrompts('Failed');

  await reachVault(urls);
  await alertShown();
  expect(isCovered.get()).toBe(true);
});

test('a request during a running prompt gets an answer of its own', async () => {
  await signedInServer();
  await startGates();
  gates.answerNextPrompts('Passed', 'Failed');
  const first = SecurityManager.authenticateWithBiometrics('https://one.example', 'One');
  const second = SecurityManager.authenticateWithBiometrics('https://two.example', 'Two');

  expect((await answerAlert('Okay')).title).toBe('Blocked by Two');
  expect([await first, await second]).toEqual([true, false]);
});

test('a server that starts without its settings is gated as soon as they come', async () => {
  const {serverUrl} = await signedInServer();
  await storeConfig(serverUrl, {});
  await startGates();
  gates.answerNextPrompts('Failed');

  await storeConfig(serverUrl, BIOMETRICS);
  await alertShown();
  expect(isCovered.get()).toBe(true);
});

test("a managed configuration takes over the asking, and does not lift a server's ban on screenshots", async () => {
  await twoServers('vault');
  gates.setManagedConfig({inAppPinCode: 'true', vendor: 'Owner'});
  await uncovered();
  leaveAppFor(PROMPT_AUTH_AFTER);
  await uncovered();

  expect(gates.prompts.map(({reason}) => reason)).toEqual(['Secured by Owner', 'Secured by Owner']);
  expect(gates.isCaptureBlocked).toBe(true);
});
