import {of, switchMap} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

import {observeConfigBooleanValue} from './config';

export function queryAllCustomEmojis(database: Database) {
  return database.table(QX_TABLES.SERVER.CUSTOM_EMOJI);
}

export function queryCustomEmojisByName(database: Database, names: readonly string[]) {
  return queryAllCustomEmojis(database).where({name: oneOf(names)});
}

/** Sorted by name. There are none if the server has switched custom emoji off. */
export function observeUsableCustomEmojis(database: Database) {
  return observeConfigBooleanValue(database, 'EnableCustomEmoji').pipe(
    switchMap((isEnabled) => (isEnabled ? queryAllCustomEmojis(database).sortBy('name', 'asc').observe() : of([]))),
  );
}
