import {answerAlert} from '@test/alerts';
import {startGates, uncovered} from '@test/gates';
import {signedInServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {openDatabases} from '@/database/manager/open_databases';
import {SecurityManager} from '@/managers/security';
import {isCovered} from '@/managers/security/cover';
import {testDevice} from '@/platform/testing';

import {IntuneManager} from './intune_manager';

const signedInUrls = () => [...openDatabases.serverDatabases.keys()];

test.each([
  ['subscribeToAuthRequired', 'consent_denied', 'Consent Denied'],
  ['subscribeToAuthRequired', 'refresh_token_failed', 'Authentication Required'],
  ['subscribeToComplianceFailed', 'not_compliant', 'App Protection Required'],
  ['subscribeToConditionalLaunchBlocked', 'launch_blocked', 'Access Blocked'],
  ['subscribeToIdentitySwitchRequired', 'other', 'Identity Switch Required'],
] as const)("%s for %s wipes the account's servers and no other", async (subscribe, reason, title) => {
  const [kept, background, active] = [await signedInServer(), await signedInServer(), await signedInServer()];
  const subscription = jest.spyOn(IntuneManager, subscribe);
  const report = jest.spyOn(IntuneManager, 'reportWipeComplete');
  await startGates();
  background.server.drop();

  subscription.mock.calls[0][0]({oid: 'account', reason, serverUrls: [active.serverUrl, background.serverUrl]});
  expect((await answerAlert('Okay')).title).toBe(title);
  await waitFor(() => expect(signedInUrls()).toEqual([kept.serverUrl]));
  await waitFor(() => expect(testDevice.gates.blur()).toBe(0));
  expect(report).toHaveBeenCalledWith('account', true);
});

test('a wipe that was left unfinished runs at the start, and reports what is left', async () => {
  const {serverUrl} = await signedInServer();
  jest.spyOn(IntuneManager, 'getPendingWipes').mockResolvedValue([{oid: 'account', serverUrls: [serverUrl]}]);
  const report = jest.spyOn(IntuneManager, 'reportWipeComplete');
  testDevice.secureStorage.failNextWrite('rejects', 9);

  await startGates();
  await waitFor(() => expect(report).toHaveBeenCalledWith('account', false));
  expect(signedInUrls()).toEqual([]);
});

test('an enrolment that was declined is asked for again', async () => {
  const {server} = await signedInServer({
    config: {IntuneAuthService: 'Office365', IntuneScope: 'scope'},
    prepare: ({state}) => Object.assign(state.users.require('user'), {auth_service: 'office365'}),
  });
  server.drop();
  jest.spyOn(IntuneManager, 'isIntuneMAMEnabledForServer').mockResolvedValue(true);
  jest.spyOn(IntuneManager, 'login').mockResolvedValue({accessToken: 'access', identity: 'alice'});
  const enrol = jest.spyOn(IntuneManager, 'enrollServer');
  jest.spyOn(IntuneManager, 'isManagedServer').mockImplementation(async () => enrol.mock.calls.length > 0);
  await startGates();

  for (const button of ['Cancel', 'Logout', 'Cancel']) {
    await answerAlert(button);
  }
  await waitFor(() => expect(isCovered.get()).toBe(true));
  await answerAlert('Enroll Now');
  await uncovered();
  expect(enrol.mock.calls).toEqual([[server.url, 'alice']]);
});

test("a policy takes the place of the server's own gates", async () => {
  const {serverUrl} = await signedInServer({
    config: {MobileEnableBiometrics: 'true', MobileJailbreakProtection: 'true'},
  });
  jest.spyOn(IntuneManager, 'getPolicy').mockResolvedValue({
    isPINRequired: true,
    isScreenCaptureAllowed: true,
    allowedSaveLocations: {CameraRoll: false, FilesApp: true},
  });

  expect(await startGates()).toBe(false);
  expect(SecurityManager.canSaveToLocation(serverUrl, 'CameraRoll')).toBe(false);
  expect(SecurityManager.canSaveToLocation('https://other.example', 'CameraRoll')).toBe(true);
});
