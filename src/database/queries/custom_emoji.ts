import {QX_TABLES} from '@/constants/database';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

export function queryAllCustomEmojis(database: Database) {
  return database.table(QX_TABLES.SERVER.CUSTOM_EMOJI);
}

export function queryCustomEmojisByName(database: Database, names: readonly string[]) {
  return queryAllCustomEmojis(database).where({name: oneOf(names)});
}
