import {logoutLocally} from '@/actions/forced_logout';
import {storeGlobal, storeOnboardingViewedValue} from '@/actions/local/global';
import {cancelAllSessionNotifications} from '@/actions/local/session_notification';
import {scheduleSessionNotification} from '@/actions/remote/session_notification';
import {GLOBAL_IDENTIFIERS} from '@/constants/database';
import {Events} from '@/constants/events';
import type {AppEvents} from '@/constants/events';
import {Launch} from '@/constants/launch';
import {Screens} from '@/constants/screens';
import {getAllServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {openDatabases} from '@/database/manager/open_databases';
import {queryGlobalValue} from '@/database/queries/global';
import {getActiveServer, getAllServers, getServerDisplayName} from '@/database/queries/servers';
import {IntuneManager} from '@/managers/enrolment/intune_manager';
import {determineRouteFromLaunchProps, getStartScreen, openLaunchRoute} from '@/managers/launch/route';
import {navigateToRoot} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';
import {appState} from '@/platform/app_state';
import {device} from '@/platform/device';
import {events} from '@/platform/events';
import {nextFrame, startTimer} from '@/platform/time';
import type {Subscription, Timer} from '@/platform/types';
import {getDefaultThemeByAppearance} from '@/theme/defaults';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {deleteFileCacheByDir} from '@/utils/file/cache';
import {oneByOne} from '@/utils/in_order';
import {logDebug} from '@/utils/log';
import {withMark} from '@/utils/promises';

import {leaveEndedSession} from './ended_alert';
import {addNewServer} from './server_screens';
import {terminateSession} from './termination';

const CANCEL_NOTICES_AFTER_MS = 750;
/** Caches that earlier versions of the app have left. Devices delete them once, and again when `purge` is raised. */
const OLD_CACHES = {purge: 2, folders: ['image_cache', 'image_manager_disk_cache', 'http-cache']};

/** Ends sessions on this device and shows the next server. In the background, it schedules notices of their expiry. */
class SessionManagerSingleton {
  private readonly terminatingSessionUrl = new Set<string>();
  /** The server that shows next must not be one that is just being left. */
  private readonly inTurn = oneByOne();
  private scheduling = false;
  private cancellation?: Timer;
  private subscriptions?: Subscription[];

  init(): void {
    logDebug('SessionManager: Initializing');
    this.subscriptions ??= [
      appState.onWindowFocus((hasFocus) => this.onAppStateChange(hasFocus ? 'active' : 'inactive')),
      events.on(Events.SERVER_LOGOUT, (logout) => startDetached(this.onLogout(logout), 'The logout')),
      events.on(Events.SESSION_EXPIRED, (url) => startDetached(this.onSessionExpired(url), 'Ending a session')),
    ];
    startDetached(cancelAllSessionNotifications(), 'Cancelling the expiry notices');
    startDetached(purgeOldCaches(), 'Purging the old caches');
  }

  cleanup(): void {
    this.subscriptions?.forEach((subscription) => subscription.remove());
    this.subscriptions = undefined;
    this.cancellation?.cancel();
  }

  private async onLogout({serverUrl, removeServer = false, isEndedByServer}: AppEvents['SERVER_LOGOUT'][0]) {
    await this.onceAtATime(serverUrl, async () => {
      const {url: activeUrl, displayName} = (await getActiveServer()) ?? {};
      const leave = async () => {
        await IntuneManager.unenrollServer(serverUrl, {hasSessionExpired: false});
        if (activeUrl === serverUrl && openDatabases.serverDatabases.size > 1 && isHomeOpen()) {
          // The next server shows as soon as the messages of this one have gone.
          await navigateToRoot();
        }
        await terminateSession(serverUrl, {removeServer, keepsUnsent: isEndedByServer});
        // Without a server, the home of one that was just signed in to would stay empty.
        if (activeUrl === serverUrl || !(await getActiveServer())) {
          await leaveLoggedOutServer(serverUrl, displayName);
        }
      };
      await (isEndedByServer ? leaveEndedSession(serverUrl, leave) : leave());
    });
  }

  private async onSessionExpired(serverUrl: string) {
    await this.onceAtATime(serverUrl, async () => {
      logoutLocally(serverUrl, {skipEvents: true});
      await terminateSession(serverUrl, {keepsUnsent: true});
      await IntuneManager.unenrollServer(serverUrl, {hasSessionExpired: true});
      await offerNewSignIn(serverUrl);
    });
  }

  /** Each request that the ended session refuses reports its end, but only the first report counts. */
  private async onceAtATime(serverUrl: string, end: () => Promise<void>) {
    const urls = this.terminatingSessionUrl;
    if (!urls.has(serverUrl)) {
      await withMark(
        () => urls.add(serverUrl),
        () => urls.delete(serverUrl),
        () => this.inTurn(end),
      );
    }
  }

  private onAppStateChange(state: 'active' | 'inactive') {
    if (!device.isMainActivity()) {
      return;
    }
    this.cancellation?.cancel();
    if (state === 'inactive') {
      startDetached(this.scheduleAllSessionNotifications(), 'Scheduling the expiry notices');
    } else {
      this.cancellation = startTimer(CANCEL_NOTICES_AFTER_MS, () =>
        startDetached(cancelAllSessionNotifications(), 'Cancelling the expiry notices'),
      );
    }
  }

  private async scheduleAllSessionNotifications() {
    if (this.scheduling) {
      return;
    }
    this.scheduling = true;
    try {
      const credentials = await getAllServerCredentials();
      await Promise.all(credentials.map(({serverUrl}) => scheduleSessionNotification(serverUrl)));
    } finally {
      this.scheduling = false;
    }
  }
}

export const SessionManager = new SessionManagerSingleton();

/** Shows the home of the server that is active now, or the form for a new sign-in if there is none. */
async function leaveLoggedOutServer(serverUrl: string, displayName = '') {
  const nextUrl = await DatabaseManager.activateOpenServer();
  if (nextUrl && isHomeOpen() && (await getStartScreen(nextUrl)) === Screens.HOME) {
    // The user may have gone on from there already.
    return;
  }
  if (!nextUrl) {
    EphemeralStore.setTheme(getDefaultThemeByAppearance());
  }
  if ((await getAllServers()).length === 0) {
    await storeOnboardingViewedValue(false);
  }
  const route = await determineRouteFromLaunchProps(
    nextUrl
      ? {launchType: Launch.AddServer, serverUrl: nextUrl, displayName: ''}
      : {launchType: Launch.Normal, serverUrl, displayName},
  );
  nextFrame(() => openLaunchRoute(route));
}

const isHomeOpen = () => NavigationStore.isScreenInStack(Screens.HOME);

async function offerNewSignIn(serverUrl: string) {
  const nextUrl = await DatabaseManager.activateOpenServer();
  const displayName = await getServerDisplayName(serverUrl);
  const launch = {launchType: Launch.Normal, serverUrl: nextUrl ?? serverUrl, displayName};
  openLaunchRoute(await determineRouteFromLaunchProps(launch));
  if (nextUrl) {
    addNewServer(EphemeralStore.getTheme(), serverUrl, displayName);
  } else {
    EphemeralStore.setTheme(getDefaultThemeByAppearance());
  }
}

async function purgeOldCaches() {
  const marker = queryGlobalValue(GLOBAL_IDENTIFIERS.CACHE_MIGRATION);
  if (marker && (await marker.fetchFirst())?.value !== OLD_CACHES.purge) {
    OLD_CACHES.folders.forEach(deleteFileCacheByDir);
    await storeGlobal(GLOBAL_IDENTIFIERS.CACHE_MIGRATION, OLD_CACHES.purge);
  }
}
