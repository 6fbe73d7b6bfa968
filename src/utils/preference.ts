import {General} from '@/constants/general';
import {Preferences} from '@/constants/preference';

const {DISPLAY_SETTINGS} = Preferences.CATEGORIES;

/** Stored rows, or a server's records. */
export type PreferenceList = ReadonlyArray<{category: string; name: string; value: string}>;

/** An empty value counts as none. */
export function getPreferenceValue(preferences: PreferenceList, category: string, name: string, fallback = ''): string {
  return preferences.find((entry) => entry.category === category && entry.name === name)?.value || fallback;
}

export function getPreferenceAsBool(preferences: PreferenceList, category: string, name: string, fallback = false) {
  return getPreferenceValue(preferences, category, name, String(fallback)) !== 'false';
}

export function getDisplayNamePreference(preferences: PreferenceList, name: string, fallback = ''): string {
  return getPreferenceValue(preferences, DISPLAY_SETTINGS, name, fallback);
}

/** The user's choice unless the server locks it, else the server's. */
export function getTeammateNameDisplaySetting(preferences: PreferenceList, isLocked?: string, ofServer?: string) {
  const ofUser = isLocked === 'true' ? '' : getDisplayNamePreference(preferences, Preferences.NAME_NAME_FORMAT);
  return ofUser || ofServer || General.TEAMMATE_NAME_DISPLAY.SHOW_FULLNAME;
}

/** Whether the preference saves a post. Its name is the post's id. */
export function savesPost({category, value}: {category: string; value: string}): boolean {
  return category === Preferences.CATEGORIES.SAVED_POST && value === 'true';
}
