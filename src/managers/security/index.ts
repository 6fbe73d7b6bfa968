import type {Subscription as Stream} from 'rxjs';

import {AuthenticationSource} from '@/constants/device_gates';
import {type ActiveServerOptions, Events} from '@/constants/events';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getSecurityConfig} from '@/database/queries/config';
import {latestOf, queryAllActiveServers, subscribeActiveServers} from '@/database/queries/servers';
import {ensureMAMEnrollmentForActiveServer} from '@/managers/enrolment/check';
import {subscribeToDeviceManagement} from '@/managers/enrolment/events';
import {IntuneManager} from '@/managers/enrolment/intune_manager';
import type {IntunePolicy, SaveLocation} from '@/managers/enrolment/types';
import {retryPendingWipes} from '@/managers/enrolment/wipe';
import {appState, type AppStateName} from '@/platform/app_state';
import {addManagedConfigListener} from '@/platform/device_gates';
import {events} from '@/platform/events';
import type {Subscription} from '@/platform/types';
import type {ClientConfig} from '@/types/config';
import {startDetached} from '@/utils/detached';
import {logDebug, logError} from '@/utils/log';

import {setGateClosed} from './cover';
import {
  authenticateWithBiometrics,
  authenticateWithBiometricsIfNeeded,
  isDeviceJailbroken,
  passesRootCheck,
} from './gates';
import {handleAppStateResume, waitForMainApp} from './presence';
import {
  demandsOf,
  needsBiometrics,
  needsRootCheck,
  recordOf,
  security,
  setScreenCapturePolicy,
  updateRecord,
} from './records';

/** Enforces what each server demands of the device. The active one is covered until the user has passed its gates. */
class SecurityManagerSingleton {
  readonly authenticateWithBiometrics = authenticateWithBiometrics;
  readonly authenticateWithBiometricsIfNeeded = authenticateWithBiometricsIfNeeded;
  readonly isDeviceJailbroken = isDeviceJailbroken;

  backgroundSince = 0;
  private initialized?: Promise<void>;
  private subscriptions: Subscription[] = [];
  private serverList?: Stream;

  /** The current check of the active server's gates, until it has passed. A check that finds another one here stops. */
  private guarding?: {isCovering: boolean};

  /** Starts only once until `cleanup`. If the first server has gates, it is covered when this resolves. */
  init(): Promise<void> {
    this.initialized ??= this.subscribeAndLoad().catch((error: unknown) =>
      logError('SecurityManager: Failed to initialize', error),
    );
    return this.initialized;
  }

  /** Checks the gates of the active server. From now on, also those of a server that becomes active by a logout. */
  start(): void {
    if (this.serverList) {
      return;
    }
    this.serverList = subscribeActiveServers((servers) => {
      const latest = latestOf(servers);
      if (latest?.lastActiveAt) {
        this.setActiveServer({serverUrl: latest.url});
      } else {
        logDebug('SecurityManager: No active server to start');
      }
    });
    // A new managed configuration allows screen capture again, whatever the server demands. So this is set again.
    this.subscriptions.push(addManagedConfigListener(setScreenCapturePolicy));
  }

  cleanup(): void {
    logDebug('SecurityManager: Cleaning up');
    this.subscriptions.splice(0).forEach((subscription) => subscription.remove());
    this.serverList?.unsubscribe();
    this.serverList = this.initialized = this.guarding = security.activeServer = undefined;
    security.serverConfig.clear();
  }

  addServer(serverUrl: string, config?: ClientConfig, policy: IntunePolicy | null = null): void {
    security.serverConfig.set(serverUrl, {...demandsOf(config), authenticated: false, intunePolicy: policy});
  }

  /** Call this when the server's data has been deleted from the device. */
  removeServer(serverUrl: string): void {
    security.serverConfig.delete(serverUrl);
    if (serverUrl === security.activeServer) {
      this.guarding = security.activeServer = undefined;
      setGateClosed('server', false);
      setScreenCapturePolicy();
    }
  }

  canSaveToLocation(serverUrl: string, location: SaveLocation): boolean {
    return recordOf(serverUrl).intunePolicy?.allowedSaveLocations[location] ?? true;
  }

  private async subscribeAndLoad() {
    logDebug('SecurityManager: Initializing');
    this.subscriptions.push(
      appState.onChange((state) => startDetached(this.onAppStateChange(state), 'The gates after a resume')),
      events.on(Events.ACTIVE_SERVER_CHANGED, (change) => this.setActiveServer(change)),
      events.on(Events.CONFIG_CHANGED, (change) => this.onConfigChanged(change)),
      events.on(Events.LICENSE_CHANGED, ({serverUrl}) => this.refreshPolicy(serverUrl)),
      events.on(Events.SERVER_LOGOUT, ({serverUrl}) => this.stopAsking(serverUrl)),
      ...subscribeToDeviceManagement(),
    );
    const urls = ((await queryAllActiveServers()?.fetch()) ?? []).map(({url}) => url);
    await Promise.all(urls.map((url) => this.loadServer(url)));
    if (security.activeServer) {
      // The server became active before its demands were read.
      setScreenCapturePolicy();
      this.guard(security.activeServer);
    } else {
      setGateClosed('server', urls.length > 0 && hasGatesToPass(urls[0]));
    }
    await retryPendingWipes();
  }

  private async loadServer(serverUrl: string) {
    try {
      const config = await getSecurityConfig(getServerDatabaseAndOperator(serverUrl).database);
      this.addServer(serverUrl, config, await IntuneManager.getPolicy(serverUrl));
    } catch (error) {
      logError('SecurityManager: Failed to load config for server', error);
    }
  }

  /** Does not wait for anything, because the cover must be there before the server's screens are drawn. */
  private setActiveServer({serverUrl, options}: {serverUrl: string; options?: ActiveServerOptions}) {
    const previous = security.activeServer;
    if (serverUrl === previous && !options?.forceSwitch) {
      return;
    }
    if (previous && !this.guarding?.isCovering) {
      updateRecord(previous, {lastAccessed: Date.now()});
    }
    security.activeServer = serverUrl;
    setScreenCapturePolicy();
    this.guard(serverUrl, options);
  }

  /** Repeats the gates until the user has passed or another server is active, however their alerts are closed. */
  private guard(serverUrl: string, options: ActiveServerOptions = {}) {
    const run = {isCovering: hasGatesToPass(serverUrl, options)};
    this.guarding = run;
    setGateClosed('server', run.isCovering);

    const askUntilPassed = async () => {
      await IntuneManager.setCurrentIdentity(serverUrl);
      while (this.guarding === run && !(await passesGates(serverUrl, options)) && this.guarding === run) {
        run.isCovering = true;
        setGateClosed('server', true);
      }
      if (this.guarding === run) {
        this.guarding = undefined;
        setGateClosed('server', false);
      }
    };
    startDetached(askUntilPassed(), 'The gates of a server');
  }

  /** Stops the check but leaves the cover, which stays until the server's data is deleted. */
  private stopAsking(serverUrl: string) {
    if (serverUrl === security.activeServer) {
      this.guarding &&= {...this.guarding};
    }
  }

  private onAppStateChange(state: AppStateName) {
    return handleAppStateResume(state, this, {
      source: AuthenticationSource.SecurityManager,
      isGateOpen: () => this.guarding?.isCovering ?? false,
      authenticate: async (expired) => {
        if (!expired) {
          return;
        }
        // Resets all servers: a tapped notification may have switched from one, which then counts as recently used.
        [...security.serverConfig.keys()].forEach((url) => updateRecord(url, {authenticated: false}));
        if (security.activeServer && needsBiometrics(security.activeServer)) {
          this.guard(security.activeServer);
        }
      },
    });
  }

  /** New demands take effect when the server is next activated or the app is next resumed. */
  private onConfigChanged({serverUrl, config}: {serverUrl: string; config: ClientConfig}) {
    logDebug('SecurityManager: Config changed');
    const isFirst = recordOf(serverUrl).siteName === undefined;
    updateRecord(serverUrl, demandsOf(config));
    setScreenCapturePolicy();
    // A server that stores nothing on the device starts without settings, so its gates have not been checked yet.
    if (isFirst && serverUrl === security.activeServer) {
      this.guard(serverUrl);
    }
    this.refreshPolicy(serverUrl);
  }

  private refreshPolicy(serverUrl: string) {
    const refresh = async () => {
      updateRecord(serverUrl, {intunePolicy: await IntuneManager.getPolicy(serverUrl)});
      setScreenCapturePolicy();
      if (serverUrl === security.activeServer && !this.guarding) {
        this.guard(serverUrl, {skipBiometricCheck: true, skipJailbreakCheck: true});
      }
    };
    startDetached(refresh(), 'Reading the policy of a server');
  }
}

export const SecurityManager = new SecurityManagerSingleton();

function hasGatesToPass(serverUrl: string, {skipBiometricCheck, skipJailbreakCheck}: ActiveServerOptions = {}) {
  return (!skipJailbreakCheck && needsRootCheck(serverUrl)) || (!skipBiometricCheck && needsBiometrics(serverUrl));
}

/** After a refusal, resolves once the user has answered its alert. */
async function passesGates(serverUrl: string, options: ActiveServerOptions): Promise<boolean> {
  if (hasGatesToPass(serverUrl, options)) {
    await waitForMainApp();
  }
  return (
    (options.skipMAMEnrollmentCheck || (await ensureMAMEnrollmentForActiveServer(serverUrl))) &&
    (options.skipJailbreakCheck || (await passesRootCheck(serverUrl))) &&
    (options.skipBiometricCheck || (await authenticateWithBiometricsIfNeeded(serverUrl))) &&
    // Checked a second time, because settings may have arrived during the prompt.
    (options.skipMAMEnrollmentCheck || ensureMAMEnrollmentForActiveServer(serverUrl))
  );
}
