import {combineLatest, debounce, map, type Observable} from 'rxjs';

import {HOUR, SECOND} from '@/constants/durations';
import {Screens} from '@/constants/screens';
import {DatabaseManager} from '@/database/manager';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {observeConfigBooleanValue, observeConfigValue} from '@/database/queries/config';
import {isActiveServer, getServer, getServerDisplayName} from '@/database/queries/servers';
import type {Database} from '@/database/records/database';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';
import {appState} from '@/platform/app_state';
import {startDetached} from '@/utils/detached';
import {deleteFileCache, emptyDownloads} from '@/utils/file/cache';
import {logError} from '@/utils/log';

import {forgetOfflineTime, OfflineClock, type OfflinePolicy} from './offline_clock';
import {wipeServerArtifacts, wipeServerFiles} from './wipe';

/**
 * Enforces what servers allow the device to store. Under zero persistence, the database lives in memory, and files are
 * deleted whenever the app leaves the foreground. Under a timed purge, everything is deleted after too long offline.
 */
class EphemeralModeManagerSingleton {
  /** For each watched server, the function that ends the watch. */
  private readonly watches = new Map<string, () => void>();

  async init(credentials: ReadonlyArray<{serverUrl: string}>): Promise<void> {
    this.cleanup();
    await Promise.all(
      credentials.map(({serverUrl}) =>
        this.resume(serverUrl).catch((error: unknown) => logError('EphemeralModeManager.init', error)),
      ),
    );
  }

  cleanup(): void {
    this.watches.forEach((_, serverUrl) => this.removeServer(serverUrl));
  }

  /** Rejects when the server's database should be on disk but is not open. */
  async addServer(serverUrl: string, {cleanFileCache = true} = {}): Promise<void> {
    const isInMemory = (await getServer(serverUrl))?.persistenceFlag === 'zero-persistence';
    if (this.watches.has(serverUrl)) {
      return;
    }
    this.watches.set(serverUrl, isInMemory ? watchZeroPersistence(serverUrl) : this.watchTimedPurge(serverUrl));
    if (isInMemory && cleanFileCache) {
      deleteFileCache(serverUrl);
    }
  }

  /** The time that the server has been offline stays stored. */
  removeServer(serverUrl: string): void {
    this.watches.get(serverUrl)?.();
    this.watches.delete(serverUrl);
  }

  /** A watch reads the policy from the server's database. When that is replaced, the watch must start again. */
  watchNewDatabase(serverUrl: string): Promise<void> {
    this.removeServer(serverUrl);
    return this.addServer(serverUrl);
  }

  private async resume(serverUrl: string) {
    // If the app was closed in the middle of a wipe, the rest of it is done now.
    if ((await getServer(serverUrl))?.persistenceFlag === 'wiped') {
      await wipeServerArtifacts(serverUrl);
    }
    await this.addServer(serverUrl);
  }

  private watchTimedPurge(serverUrl: string) {
    const {database} = getServerDatabaseAndOperator(serverUrl);
    let clock: OfflineClock | undefined;

    const policies = observeOfflinePolicy(database).subscribe((policy) => {
      if (!policy) {
        clock?.stop();
        clock = undefined;
        startDetached(forgetOfflineTime(serverUrl), 'Forgetting the time offline');
      } else if (clock) {
        clock.evaluate(policy);
      } else {
        clock = new OfflineClock(serverUrl, policy, () => this.runWipe(serverUrl));
      }
    });
    const returns = appState.onChange((state) => state === 'active' && clock?.evaluate());

    return () => {
      policies.unsubscribe();
      returns.remove();
      clock?.stop();
    };
  }

  private async runWipe(serverUrl: string) {
    try {
      await DatabaseManager.updatePersistenceFlag(serverUrl, 'wiped');
      // The screen may be open already, and about to tell that "Reconnect" has failed.
      if ((await isActiveServer(serverUrl)) && NavigationStore.getFocusedScreen() !== Screens.DATA_ERASED) {
        const displayName = await getServerDisplayName(serverUrl);
        navigateToScreen(Screens.DATA_ERASED, {serverUrl, displayName}, {replace: true});
      }
      this.removeServer(serverUrl);
      if (!(await wipeServerArtifacts(serverUrl)).success) {
        logError('EphemeralModeManager.runWipe: wipe failed after retries, server re-added with stale data', serverUrl);
      }
      await this.addServer(serverUrl);
    } catch (error) {
      logError('EphemeralModeManager.runWipe', error);
    }
  }
}

export const EphemeralModeManager = new EphemeralModeManagerSingleton();

function watchZeroPersistence(serverUrl: string) {
  const leavings = appState.onChange((state) => state === 'background' && wipeServerFiles(serverUrl, emptyDownloads));
  return () => leavings.remove();
}

/** Emits undefined while the server asks for no timed purge. */
function observeOfflinePolicy(database: Database): Observable<OfflinePolicy | undefined> {
  return combineLatest([
    observeConfigBooleanValue(database, 'MobileEphemeralModeEnabled'),
    observeConfigValue(database, 'MobileEphemeralModeDisconnectionTimeoutSeconds'),
    observeConfigValue(database, 'MobileEphemeralModeOfflinePersistenceTimerHours'),
  ]).pipe(
    // Settings that are stored together are emitted one by one. Half of a new policy could erase the data at once.
    debounce(() => Promise.resolve()),
    map(([isEnabled, seconds, hours]) =>
      isEnabled ? {thresholdMs: amountOf(seconds) * SECOND, purgeThresholdMs: amountOf(hours) * HOUR} : undefined,
    ),
  );
}

function amountOf(setting?: string): number {
  return Math.max(0, Number(setting) || 0);
}
