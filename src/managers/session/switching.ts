import type {IntlShape} from 'react-intl';

import {type ConfigAndLicense, fetchConfigAndLicense} from '@/actions/remote/config';
import {probeServer} from '@/actions/remote/ping';
import {Screens} from '@/constants/screens';
import {getPreauthSecret} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {findServerDatabase} from '@/database/manager/open_databases';
import {getServer, getServerByIdentifier, isActiveServer} from '@/database/queries/servers';
import {navigateToRoot} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';
import {canReceiveNotifications} from '@/managers/notifications/push_proxy';
import {SecurityManager} from '@/managers/security';
import {WebsocketManager} from '@/managers/websocket/manager';
import type {ClientConfig} from '@/types/config';
import {startDetached} from '@/utils/detached';
import {getIntlShape} from '@/utils/intl';
import {logError} from '@/utils/log';

import {alertServerAlreadyConnected, alertServerError, alertServerUnreadable, pingFailureText} from './server_alerts';

/** Makes a signed-in server the active one if the user passes its gates. `onDone` runs either way. */
export async function switchToServer(serverUrl: string, onDone?: () => void): Promise<void> {
  const server = await findListedServer(serverUrl);
  const isReadable = findServerDatabase(serverUrl) !== undefined;
  if (server?.lastActiveAt && !isReadable) {
    alertServerUnreadable(getIntlShape());
  }
  const mayEnter =
    server?.lastActiveAt &&
    isReadable &&
    !(await SecurityManager.isDeviceJailbroken(serverUrl)) &&
    (await SecurityManager.authenticateWithBiometricsIfNeeded(serverUrl));
  if (mayEnter) {
    await DatabaseManager.setActiveServerDatabase(serverUrl, {skipJailbreakCheck: true, skipBiometricCheck: true});
    startDetached(WebsocketManager.initializeClient(serverUrl, 'Server Switch'), 'Connecting after a server switch');
  }
  onDone?.();
}

/**
 * Makes the server active and shows its home, unless it is shown already. For what opens a page of any server, such as
 * a link or a notice. The server's gates cover it while the page opens beneath.
 */
export async function openHomeOf(serverUrl: string): Promise<void> {
  if (await isActiveServer(serverUrl)) {
    return;
  }
  if (NavigationStore.isScreenInStack(Screens.HOME)) {
    await navigateToRoot();
    await NavigationStore.waitUntilScreenIsTop(Screens.CHANNEL_LIST);
  }
  // All screens are built anew for the other server. What opened before that would be lost.
  NavigationStore.forgetScreens();
  await DatabaseManager.setActiveServerDatabase(serverUrl);
  startDetached(WebsocketManager.initializeClient(serverUrl, 'Server Switch'), 'Connecting after a server switch');
  await NavigationStore.waitUntilScreenHasLoaded(Screens.CHANNEL_LIST);
}

/** Checks a signed-out server. `onDone` gets its settings if the user may sign in there, and otherwise nothing. */
export async function switchToServerAndLogin(
  serverUrl: string,
  intl: IntlShape,
  onDone: (settings?: ConfigAndLicense) => void,
): Promise<void> {
  if (await findListedServer(serverUrl)) {
    onDone(await checkServerBeforeSignIn(serverUrl, intl));
  }
}

async function findListedServer(serverUrl: string) {
  const server = await getServer(serverUrl);
  if (!server) {
    logError(`Switch to Server with url ${serverUrl} not found`);
  }
  return server;
}

async function checkServerBeforeSignIn(serverUrl: string, intl: IntlShape): Promise<ConfigAndLicense | undefined> {
  const ping = await probeServer(serverUrl, {verifyPushProxy: true, preauthSecret: await getPreauthSecret(serverUrl)});
  if ('error' in ping) {
    alertServerError(intl, pingFailureText(ping, intl));
    return undefined;
  }
  const settings = await fetchConfigAndLicense(serverUrl, {fetchOnly: true});
  if ('error' in settings) {
    alertServerError(intl, settings.error);
    return undefined;
  }
  const connected = await getServerByIdentifier(settings.config.DiagnosticId ?? '');
  if (connected?.lastActiveAt) {
    alertServerAlreadyConnected(intl, connected.displayName);
    return undefined;
  }
  if (!(await passesGatesBeforeSignIn(serverUrl, settings.config))) {
    return undefined;
  }
  startDetached(canReceiveNotifications(serverUrl, ping.canReceiveNotifications, intl), 'Checking the push proxy');
  return settings;
}

/** Checks the gates of a server that the security manager does not know yet. Refusals show their own alerts. */
export async function passesGatesBeforeSignIn(
  serverUrl: string,
  config: ClientConfig,
  isWanted = () => true,
): Promise<boolean> {
  const {SiteName = ''} = config;
  const applies = (gate: string) => config[gate] === 'true' && isWanted();
  if (applies('MobileJailbreakProtection') && (await SecurityManager.isDeviceJailbroken(serverUrl, SiteName))) {
    return false;
  }
  return !applies('MobileEnableBiometrics') || SecurityManager.authenticateWithBiometrics(serverUrl, SiteName);
}
