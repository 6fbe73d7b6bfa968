import {first, type Subscription} from 'rxjs';

import {batchTeamThreadSync} from '@/actions/remote/thread_sync';
import {type AppEvents, Events} from '@/constants/events';
import {CLOSED_FROM_HOME, HOME_TAB_SCREENS, Screens} from '@/constants/screens';
import {SupportedServer} from '@/constants/supported_server';
import {getServerCredentials} from '@/database/credentials';
import {getServerUrlForDatabase} from '@/database/manager/open_databases';
import {attemptServerDatabaseRecovery} from '@/database/manager/slots';
import {NavigationStore} from '@/managers/navigation/store';
import {synchroniseAgain} from '@/managers/websocket/resync';
import {isInCall} from '@/managers/websocket/slots';
import {showAlert} from '@/platform/alerts';
import {device} from '@/platform/device';
import {events} from '@/platform/events';
import {startDetached} from '@/utils/detached';
import {getIntlShape} from '@/utils/intl';
import {logDebug, logError} from '@/utils/log';
import {perServer} from '@/utils/per_server';
import {isMinimumServerVersion} from '@/utils/server_version';

import {initializeErrorHandling} from './crash/error_handler';
import {reportFullStorage} from './full_storage';
import {restartApp} from './launch/restart';

const {MIN_REQUIRED_VERSION} = SupportedServer;

/** The pages on which the app can start anew without a loss: none has a form, and what a composer holds is stored. */
const RESTING_PAGES = new Set([undefined, ...HOME_TAB_SCREENS, ...CLOSED_FROM_HOME, Screens.CHANNEL]);

let waitingRestart: Subscription | undefined;
const upgradeAlerts = perServer(() => ({isOpen: false}));

/** Handles app-wide events that belong to no screen. Its listeners stay for as long as the process lives. */
class GlobalEventHandlerSingleton {
  private isListening = false;

  init(): void {
    logDebug('GlobalEventHandler: Initializing');
    initializeErrorHandling();
    if (this.isListening) {
      return;
    }
    this.isListening = true;
    events.on(Events.DATABASE_CORRUPTION_DETECTED, onDatabaseCorruptionDetected);
    events.on(Events.POST_DELETED_FOR_CHANNEL, onPostDeletedForChannel);
    events.on(Events.SERVER_VERSION_CHANGED, onServerVersionChanged);
    events.on(Events.STORAGE_FULL, onStorageFull);
    device.onTextSizeChange(onTextSizeChanged);
  }
}

export const GlobalEventHandler = new GlobalEventHandlerSingleton();

function onDatabaseCorruptionDetected({database, error, source}: AppEvents['DATABASE_CORRUPTION_DETECTED'][0]) {
  const serverUrl = getServerUrlForDatabase(database);
  if (!serverUrl) {
    logDebug('onDatabaseCorruptionDetected: skipping recovery, server URL not found', source);
    return;
  }
  attemptServerDatabaseRecovery(serverUrl, error, source).catch((failure: unknown) =>
    logError('onDatabaseCorruptionDetected: unhandled recovery error', failure),
  );
}

function onPostDeletedForChannel({serverUrl, teamId}: AppEvents['POST_DELETED_FOR_CHANNEL'][0]) {
  startDetached(batchTeamThreadSync(serverUrl, teamId), 'Synchronising the threads');
}

function onServerVersionChanged({serverUrl, serverVersion}: AppEvents['SERVER_VERSION_CHANGED'][0]) {
  // Each answer can name another version: only one alert is open at a time.
  const alert = upgradeAlerts.get(serverUrl);
  if (!isTooOld(serverVersion) || alert.isOpen) {
    return;
  }
  alert.isOpen = true;
  const intl = getIntlShape();
  showAlert(
    intl.formatMessage({id: 'mobile.server_upgrade.title', defaultMessage: 'Server upgrade required'}),
    intl.formatMessage({
      id: 'mobile.server_upgrade.description',
      defaultMessage:
        'A server upgrade is required to use the Tavrinelle app. Please ask your System Administrator for details.',
    }),
    [
      {
        text: intl.formatMessage({id: 'mobile.server_upgrade.button', defaultMessage: 'OK'}),
        onPress: () => startDetached(serverUpgradeNeeded(serverUrl), 'Leaving the old server'),
      },
    ],
    {opens: 'unasked'},
  );
}

/** What could not be stored may have been an event. The server does not repeat those, so a synchronisation follows. */
function onStorageFull({database, error}: AppEvents['STORAGE_FULL'][0]) {
  reportFullStorage(error);
  const serverUrl = getServerUrlForDatabase(database);
  if (serverUrl) {
    synchroniseAgain(serverUrl);
  }
}

/** A pre-release of the required version is older than that. A text that is not a version does not count as too old. */
function isTooOld(serverVersion = '') {
  const [, version, preRelease] = /^(\d+\.\d+\.\d+)(-[\w.-]+)?/.exec(serverVersion) ?? [];
  if (version === MIN_REQUIRED_VERSION) {
    return Boolean(preRelease);
  }
  return Boolean(version) && !isMinimumServerVersion(version, ...MIN_REQUIRED_VERSION.split('.').map(Number));
}

async function serverUpgradeNeeded(serverUrl: string) {
  if (await getServerCredentials(serverUrl)) {
    events.emit(Events.SERVER_LOGOUT, {serverUrl, removeServer: false});
  } else {
    upgradeAlerts.remove(serverUrl);
  }
}

/** Starts the app anew, once that ends no call and empties no form: styles keep the text sizes of the start. */
function onTextSizeChanged() {
  waitingRestart?.unsubscribe();
  waitingRestart = NavigationStore.currentScreen$
    .pipe(first((page) => !isInCall() && RESTING_PAGES.has(page)))
    .subscribe(() => restartApp('Texts have another size'));
}
