// With collapsed reply threads ("CRT") a channel shows root posts only, and replies live in their threads.
import {combineLatest, distinctUntilChanged, map, type Observable} from 'rxjs';

import {Config} from '@/constants/config';
import {Preferences} from '@/constants/preference';
import type {Database} from '@/database/records/database';
import {getDisplayNamePreference, type PreferenceList} from '@/utils/preference';
import {isMinimumServerVersion} from '@/utils/server_version';

import {getConfigValue, observeConfigValue} from './config';
import {queryDisplayNamePreferences} from './preference';

const {COLLAPSED_REPLY_THREADS, COLLAPSED_REPLY_THREADS_OFF: OFF, COLLAPSED_REPLY_THREADS_ON: ON} = Preferences;

export async function getIsCRTEnabled(database: Database): Promise<boolean> {
  const inputs = await Promise.all([
    queryDisplayNamePreferences(database, COLLAPSED_REPLY_THREADS).fetch(),
    getConfigValue(database, 'CollapsedThreads'),
    getConfigValue(database, 'FeatureFlagCollapsedThreads'),
    getConfigValue(database, 'Version'),
  ]);
  return processIsCRTEnabled(...inputs);
}

export function observeIsCRTEnabled(database: Database): Observable<boolean> {
  return combineLatest([
    queryDisplayNamePreferences(database, COLLAPSED_REPLY_THREADS).observe(['value']),
    observeConfigValue(database, 'CollapsedThreads'),
    observeConfigValue(database, 'FeatureFlagCollapsedThreads'),
    observeConfigValue(database, 'Version'),
  ]).pipe(
    map((inputs) => processIsCRTEnabled(...inputs)),
    distinctUntilChanged(),
  );
}

/** Whether the server leaves the choice to the user. */
export function observeCRTUserPreferenceDisplay(database: Database): Observable<boolean> {
  return observeConfigValue(database, 'CollapsedThreads').pipe(
    map((mode) => processIsCRTAllowed(mode) && mode !== Config.ALWAYS_ON),
  );
}

function processIsCRTAllowed(mode?: string): boolean {
  return Boolean(mode) && mode !== Config.DISABLED;
}

export function processIsCRTEnabled(preferences: PreferenceList, mode?: string, flag?: string, version?: string) {
  const isAvailable = isMinimumServerVersion(version, 7, 6) || flag === Config.TRUE;
  const choice = getDisplayNamePreference(preferences, COLLAPSED_REPLY_THREADS, mode === Config.DEFAULT_ON ? ON : OFF);
  return isAvailable && mode !== Config.DISABLED && (choice === ON || mode === Config.ALWAYS_ON);
}
