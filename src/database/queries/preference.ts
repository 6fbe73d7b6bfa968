import type {Observable} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {Preferences} from '@/constants/preference';
import type {Theme} from '@/constants/themes';
import type {Database} from '@/database/records/database';
import {safeParseJSON} from '@/utils/json';
import {getDisplayNamePreference, getPreferenceValue, type PreferenceList} from '@/utils/preference';
import {select} from '@/utils/select';
import {isRecord} from '@/utils/type_tests';

import {getCurrentTeamId} from './system';

const {DISPLAY_SETTINGS, EMOJI, SAVED_POST, SIDEBAR_SETTINGS, THEME} = Preferences.CATEGORIES;

export function queryPreferencesByCategoryAndName(database: Database, category: string, name?: string, value?: string) {
  return database
    .table(QX_TABLES.SERVER.PREFERENCE)
    .where({category, ...(name !== undefined && {name}), ...(value !== undefined && {value})});
}

export const queryDisplayNamePreferences = queryOfCategory(DISPLAY_SETTINGS);
/** The name of each preference is the id of a post. */
export const querySavedPostsPreferences = queryOfCategory(SAVED_POST);
export const querySidebarPreferences = queryOfCategory(SIDEBAR_SETTINGS);
/** The name of each preference is the id of a team. */
export const queryThemePreferences = queryOfCategory(THEME);

/** An empty value counts as none. */
export function observePreference(
  database: Database,
  category: string,
  name: string,
  fallback = '',
): Observable<string> {
  return select(queryPreferencesByCategoryAndName(database, category, name).observe(['value']), (preferences) =>
    getPreferenceValue(preferences, category, name, fallback),
  );
}

export function observePreferenceAsBool(
  database: Database,
  category: string,
  name: string,
  fallback = false,
): Observable<boolean> {
  return select(observePreference(database, category, name, String(fallback)), (value) => value !== 'false');
}

export function observeIsMilitaryTime(database: Database): Observable<boolean> {
  return observePreferenceAsBool(database, DISPLAY_SETTINGS, Preferences.USE_MILITARY_TIME);
}

/** A key of `skinCodes`. */
export function observeSkinTone(database: Database): Observable<string> {
  return observePreference(database, EMOJI, Preferences.EMOJI_SKINTONE, 'default');
}

export async function getThemeForCurrentTeam(database: Database): Promise<Partial<Theme> | undefined> {
  const preference = await queryThemePreferences(database, await getCurrentTeamId(database)).fetchFirst();
  const theme = safeParseJSON(preference?.value);
  return isRecord(theme) ? theme : undefined;
}

export async function differsFromLocalNameFormat(database: Database, preferences: PreferenceList): Promise<boolean> {
  const format = getDisplayNamePreference(preferences, Preferences.NAME_NAME_FORMAT);
  const stored = queryDisplayNamePreferences(database, Preferences.NAME_NAME_FORMAT, format);
  return format !== '' && (await stored.fetchCount()) === 0;
}

function queryOfCategory(category: string) {
  return (database: Database, name?: string, value?: string) =>
    queryPreferencesByCategoryAndName(database, category, name, value);
}
