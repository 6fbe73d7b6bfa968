import {combineLatest, distinctUntilChanged, map, type Observable} from 'rxjs';

import type {Database} from '@/database/records/database';
import {
  CHANNEL_BOOKMARKS_FLAG_REMOVED_VERSION,
  CUSTOM_PROFILE_ATTRIBUTES_FLAG_REMOVED_VERSION,
  GM_AS_DM_VERSION,
  isMinimumServerVersion,
} from '@/utils/server_version';

import {getConfigValue, observeConfigBooleanValue, observeConfigValue} from './config';

/** A feature that older servers hide behind a flag, and newer ones always have. */
type FlaggedFeature = {flag: string; flagRemovedIn: readonly [number, number, number]};

const CHANNEL_BOOKMARKS: FlaggedFeature = {
  flag: 'FeatureFlagChannelBookmarks',
  flagRemovedIn: CHANNEL_BOOKMARKS_FLAG_REMOVED_VERSION,
};
const CUSTOM_PROFILE_ATTRIBUTES: FlaggedFeature = {
  flag: 'FeatureFlagCustomProfileAttributes',
  flagRemovedIn: CUSTOM_PROFILE_ATTRIBUTES_FLAG_REMOVED_VERSION,
};

/** Whether group messages take the notification defaults of direct messages. */
export function observeHasGMasDMFeature(database: Database): Observable<boolean> {
  return observeConfigValue(database, 'Version').pipe(
    map((version) => isMinimumServerVersion(version, ...GM_AS_DM_VERSION)),
  );
}

export function getChannelBookmarksEnabled(database: Database): Promise<boolean> {
  return getFeatureFlagWithVersion(database, CHANNEL_BOOKMARKS);
}

export function observeChannelBookmarksEnabled(database: Database): Observable<boolean> {
  return observeFeatureFlagWithVersion(database, CHANNEL_BOOKMARKS);
}

export function observeCustomProfileAttributesEnabled(database: Database): Observable<boolean> {
  return observeFeatureFlagWithVersion(database, CUSTOM_PROFILE_ATTRIBUTES);
}

export function observeCanUploadFiles(database: Database): Observable<boolean> {
  return combineLatest([
    observeConfigBooleanValue(database, 'EnableFileAttachments', true),
    observeConfigBooleanValue(database, 'EnableMobileFileUpload', true),
  ]).pipe(
    map(([attachments, fromMobile]) => attachments && fromMobile),
    distinctUntilChanged(),
  );
}

export function observeCanDownloadFiles(database: Database): Observable<boolean> {
  return observeConfigBooleanValue(database, 'EnableMobileFileDownload', true);
}

export function observeEnableSecureFilePreview(database: Database): Observable<boolean> {
  return observeConfigBooleanValue(database, 'MobileEnableSecureFilePreview');
}

export function observeAllowPdfLinkNavigation(database: Database): Observable<boolean> {
  return observeConfigBooleanValue(database, 'MobileAllowPdfLinkNavigation');
}

async function getFeatureFlagWithVersion(database: Database, feature: FlaggedFeature): Promise<boolean> {
  const [version, flag] = await Promise.all([
    getConfigValue(database, 'Version'),
    getConfigValue(database, feature.flag),
  ]);
  return isFeatureFlagEnabled(feature, version, flag);
}

function observeFeatureFlagWithVersion(database: Database, feature: FlaggedFeature): Observable<boolean> {
  return combineLatest([observeConfigValue(database, 'Version'), observeConfigValue(database, feature.flag)]).pipe(
    map(([version, flag]) => isFeatureFlagEnabled(feature, version, flag)),
    distinctUntilChanged(),
  );
}

function isFeatureFlagEnabled({flagRemovedIn}: FlaggedFeature, version?: string, flag?: string): boolean {
  return isMinimumServerVersion(version, ...flagRemovedIn) || flag === 'true';
}
