/*
 * Stores custom emojis so that a name belongs to one row. `prepareCustomEmojis` drops records
 * without a usable id or name, reduces the rest to one per name and compares them with the stored
 * rows of the same names. It is exported, so other handlers can prepare emojis without writing
 * them.
 */
import {QX_TABLES} from '@/constants/database';
import type {CustomEmojiModel} from '@/database/models/custom_emoji';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Editable} from '@/database/records/model';
import type {RawCustomEmoji} from '@/types/custom_emoji';

import type {HandlerArgs} from './base';
import {getUniqueRawsBy, isId, keepStorable, received} from './input';
import {prepareRecords} from './pipeline';
import {ServerDataOperatorBase} from './server_base';

const {CUSTOM_EMOJI} = QX_TABLES.SERVER;

export class CustomEmojiHandler extends ServerDataOperatorBase {
  handleCustomEmojis({emojis, prepareRecordsOnly}: HandlerArgs<'emojis', RawCustomEmoji>) {
    const raws = received('handleCustomEmojis', {emojis});
    return this.finish('handleCustomEmojis', prepareRecordsOnly, prepareCustomEmojis(this.database, raws));
  }
}

/** An emoji that was deleted on the server and made again under its name takes the place of the old one. */
export async function prepareCustomEmojis(database: Database, emojis: readonly RawCustomEmoji[]) {
  // The name has to be valid too, because the lookup of stored rows below goes by it.
  const storable = keepStorable(emojis, CUSTOM_EMOJI, ({id, name}) => isId(id) && isId(name));
  if (storable.length === 0) {
    return [];
  }
  const latest = getUniqueRawsBy(storable, ({name}) => name);
  // Looking up by id would miss the old row: if `wave` is stored under id `a` and arrives under
  // `b`, this query finds `a`, and `b` replaces it.
  const namesakes = database.table(CUSTOM_EMOJI).where({name: oneOf(latest.map(({name}) => name))});
  return prepareRecords(
    database,
    {tableName: CUSTOM_EMOJI, transformer: transformCustomEmojiRecord},
    latest,
    namesakes,
  );
}

function transformCustomEmojiRecord(row: Editable<CustomEmojiModel>, emoji: RawCustomEmoji) {
  row.name = emoji.name;
}
