/*
 * Stores the user's preferences as rows of text, looked up by category and name.
 */
import {QX_TABLES} from '@/constants/database';
import {string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {PREFERENCE, USER} = QX_TABLES.SERVER;

/**
 * Both columns share one index because the pair identifies a preference; a name alone may occur in
 * several categories. `value` is text for every preference, so its reader does the parsing.
 */
const PreferenceSchema = tableSchema(
  PREFERENCE,
  {
    userId: string,
    category: string,
    name: string,
    value: string,
  },
  [['category', 'name']],
);

/** One of the user's preferences; at most one for each category and name. */
export class PreferenceModel extends model(PreferenceSchema) {
  static associations = {[USER]: belongsTo('userId')};
  static staysInMemory = true;
}

declare module '@/database/records/tables' {
  interface Tables {
    [PREFERENCE]: PreferenceModel;
  }
}
