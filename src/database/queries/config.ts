import {combineLatest, distinctUntilChanged, map, type Observable} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {THEMES} from '@/constants/themes';
import type {ConfigModel} from '@/database/models/config';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {device} from '@/platform/device';
import {appInfo} from '@/platform/runtime';
import type {ClientConfig} from '@/types/config';
import {isMinimumServerVersion} from '@/utils/server_version';

import {observeCurrentTeamId, observeCurrentUserId} from './system';

const {CONFIG} = QX_TABLES.SERVER;

const SECURITY_KEYS = ['MobileEnableBiometrics', 'MobileJailbreakProtection', 'MobilePreventScreenCapture', 'SiteName'];

export async function getConfig(database: Database): Promise<ClientConfig> {
  return fromModelToClientConfig(await database.table(CONFIG).fetch());
}

export async function getSecurityConfig(database: Database): Promise<ClientConfig> {
  const query = database.table(CONFIG).where({id: oneOf(SECURITY_KEYS)});
  return fromModelToClientConfig(await query.fetch());
}

export function observeConfig(database: Database): Observable<ClientConfig> {
  return database.table(CONFIG).observe(['value']).pipe(map(fromModelToClientConfig));
}

export async function getConfigValue(database: Database, key: string): Promise<string | undefined> {
  const [row] = await database.table(CONFIG).findAll([key]);
  return row?.value;
}

export async function getConfigBooleanValue(database: Database, key: string, fallback = false): Promise<boolean> {
  return toBoolean(await getConfigValue(database, key), fallback);
}

export function observeConfigValue(database: Database, key: string): Observable<string | undefined> {
  return observeSetting(database, key, (value) => value);
}

export function observeConfigBooleanValue(database: Database, key: string, fallback = false): Observable<boolean> {
  return observeSetting(database, key, (value) => toBoolean(value, fallback));
}

/** The fallback also stands in for a stored 0. */
export function observeConfigIntValue(database: Database, key: string, fallback = 0): Observable<number> {
  return observeSetting(database, key, (value) => Number.parseInt(value ?? '', 10) || fallback);
}

export function observeMaxFileCount(database: Database): Observable<number> {
  return observeSetting(database, 'Version', (version) => (isMinimumServerVersion(version, 6) ? 10 : 5));
}

export function observeIsCustomStatusExpirySupported(database: Database): Observable<boolean> {
  return observeSetting(database, 'Version', (version) => isMinimumServerVersion(version, 5, 37));
}

export async function canViewArchivedChannels(database: Database): Promise<boolean> {
  return (await getConfigValue(database, 'ExperimentalViewArchivedChannels')) !== 'false';
}

export function observeCanViewArchivedChannels(database: Database): Observable<boolean> {
  return observeSetting(database, 'ExperimentalViewArchivedChannels', (value) => value !== 'false');
}

export function observeAllowedThemesKeys(database: Database): Observable<string[]> {
  return observeSetting(database, 'AllowedThemes', (value = '') => {
    const allowed = value.split(',').filter(Boolean);
    return Object.keys(THEMES).filter((key) => allowed.length === 0 || allowed.includes(key));
  });
}

export function getIsDataRetentionEnabled(database: Database): Promise<boolean> {
  return getConfigBooleanValue(database, 'DataRetentionEnableMessageDeletion');
}

export function observeReportAProblemMetadata(database: Database) {
  return combineLatest([
    observeCurrentUserId(database),
    observeCurrentTeamId(database),
    observeConfigValue(database, 'Version'),
    observeConfigValue(database, 'BuildNumber'),
  ]).pipe(
    map(([currentUserId, currentTeamId, version, build]) => ({
      currentUserId,
      currentTeamId,
      serverVersion: describeVersion(version, build),
      appVersion: describeVersion(appInfo.version, appInfo.build),
      appPlatform: device.osName,
      deviceModel: device.model ?? 'Unknown',
    })),
  );
}

function fromModelToClientConfig(rows: ConfigModel[]): ClientConfig {
  return Object.fromEntries(rows.map(({id, value}) => [id, value]));
}

/**
 * Follows one setting. All share one live query, so a view knows any of them when first drawn, and asks the database
 * nothing.
 */
function observeSetting<T>(database: Database, key: string, read: (value: string | undefined) => T): Observable<T> {
  return database
    .table(CONFIG)
    .observe(['value'])
    .pipe(
      map((rows) => rows.find(({id}) => id === key)?.value),
      distinctUntilChanged(),
      map(read),
      distinctUntilChanged(),
    );
}

function toBoolean(value: string | undefined, fallback: boolean): boolean {
  return value ? value === 'true' : fallback;
}

function describeVersion(version = 'Unknown', build = 'Unknown'): string {
  return `${version} (Build ${build})`;
}
