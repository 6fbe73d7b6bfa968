import {QX_TABLES} from '@/constants/database';
import {string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {CUSTOM_PROFILE_ATTRIBUTE, CUSTOM_PROFILE_FIELD, USER} = QX_TABLES.SERVER;

const CustomProfileAttributeSchema = tableSchema(CUSTOM_PROFILE_ATTRIBUTE, {
  fieldId: string.indexed,
  userId: string.indexed,
  /** The text itself, the id of the chosen option, or the JSON text of a list of such ids. */
  value: string,
});

/** One user's value of a custom profile field. */
export class CustomProfileAttributeModel extends model(CustomProfileAttributeSchema) {
  static associations = {[CUSTOM_PROFILE_FIELD]: belongsTo('fieldId'), [USER]: belongsTo('userId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [CUSTOM_PROFILE_ATTRIBUTE]: CustomProfileAttributeModel;
  }
}
