import {QX_TABLES} from '@/constants/database';
import {has} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

const {CUSTOM_PROFILE_ATTRIBUTE, CUSTOM_PROFILE_FIELD} = QX_TABLES.SERVER;

/** Without the deleted ones, whose rows stay. */
export function queryCustomProfileFields(database: Database) {
  return database.table(CUSTOM_PROFILE_FIELD).where({deleteAt: 0});
}

export function observeCustomProfileFields(database: Database) {
  return queryCustomProfileFields(database).observe(['name', 'type', 'attrs']);
}

/** Without the values of deleted fields. */
export function queryCustomProfileAttributesByUserId(database: Database, userId: string) {
  return database.table(CUSTOM_PROFILE_ATTRIBUTE).where({userId}, has(queryCustomProfileFields(database)));
}

export function observeCustomProfileAttributesByUserId(database: Database, userId: string) {
  return queryCustomProfileAttributesByUserId(database, userId).observe(['value']);
}
