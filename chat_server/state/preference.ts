/*
 * Keeps each user's preferences under a key made of category and name, and tells only that user
 * about changes. Also decides from configuration and preference whether threads are collapsed.
 */
import type {RawPreference} from '@/types/preference';

import {toJson} from '../http/json';
import {publish} from './events';
import type {ChatState} from './state';

type NewPreference = Omit<RawPreference, 'user_id'>;

export function savePreferences(state: ChatState, userId: string, preferences: NewPreference[]): void {
  // Saving the same category and name again replaces the old value.
  const saved = preferences.map((fields) => state.preferences.set(userId, keyOf(fields), {...fields, user_id: userId}));
  publish(state, 'preferences_changed', {preferences: toJson(saved)}, {user_id: userId});
}

export function deletePreferences(state: ChatState, userId: string, preferences: RawPreference[]): void {
  preferences.forEach((preference) => state.preferences.delete(userId, keyOf(preference)));
  publish(state, 'preferences_deleted', {preferences: toJson(preferences)}, {user_id: userId});
}

export function preferenceOf(state: ChatState, userId: string, category: string, name: string): string | undefined {
  return state.preferences.get(userId, keyOf({category, name}))?.value;
}

export function hasCollapsedThreads(state: ChatState, userId: string): boolean {
  const setting = state.config.CollapsedThreads;
  const choice = preferenceOf(state, userId, 'display_settings', 'collapsed_reply_threads');
  // The configuration can force either answer. Otherwise the user's choice counts: under
  // 'default_on', 'off' gives false and no choice gives true.
  return setting === 'always_on' || (setting !== 'disabled' && (choice ? choice === 'on' : setting === 'default_on'));
}

/**
 * Saving, reading and deleting must share this key, or they would miss each other's entries.
 */
function keyOf({category, name}: {category: string; name: string}): string {
  return `${category} ${name}`;
}
