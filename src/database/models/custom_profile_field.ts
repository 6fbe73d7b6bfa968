/*
 * Stores the definitions of the custom profile fields, while the values that users give them are
 * rows of another table, tied to the field by `fieldId`.
 */
import {QX_TABLES} from '@/constants/database';
import {json, number, string, tableSchema} from '@/database/records/columns';
import {hasMany, model} from '@/database/records/model';
import type {CustomProfileFieldAttrs} from '@/types/custom_profile';

import {recordOrNull} from './sanitisers';

const {CUSTOM_PROFILE_ATTRIBUTE, CUSTOM_PROFILE_FIELD} = QX_TABLES.SERVER;

/**
 * `deleteAt` and `attrs` may both be null, so code that reads a key of `attrs` has to check first.
 */
const CustomProfileFieldSchema = tableSchema(CUSTOM_PROFILE_FIELD, {
  groupId: string.indexed,
  name: string,
  type: string,
  targetId: string,
  targetType: string,
  createAt: number,
  updateAt: number,
  deleteAt: number.optional,
  attrs: json(recordOrNull<CustomProfileFieldAttrs>).optional,
});

/** A field that an administrator has added to all profiles. */
export class CustomProfileFieldModel extends model(CustomProfileFieldSchema) {
  static associations = {[CUSTOM_PROFILE_ATTRIBUTE]: hasMany('fieldId')};

  /**
   * Gives the values of all users for this field; narrow it by `userId` to get one user's.
   */
  get customProfileAttributes() {
    return this.related(CUSTOM_PROFILE_ATTRIBUTE);
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [CUSTOM_PROFILE_FIELD]: CustomProfileFieldModel;
  }
}
