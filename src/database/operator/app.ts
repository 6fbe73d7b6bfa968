/*
 * Stores the app's version information and its global values, in tables that belong to no server.
 * Global values take the common path of `handleRecords`, while version information is matched with
 * the stored rows by a key.
 */
import {QX_TABLES} from '@/constants/database';
import type {InfoModel} from '@/database/models/app/info';
import type {Editable} from '@/database/records/model';

import {BaseDataOperator, type HandlerArgs} from './base';
import {received} from './input';
import {buildAppInfoKey} from './keys';
import {type KeyedRecordRules, prepareKeyedRecords} from './pipeline';
import {type IdValue, transformValueRecord} from './value';

const {GLOBAL, INFO} = QX_TABLES.APP;

type AppInfo = {version_number: string; build_number: string; created_at: number};

/**
 * `AppInfo` has no id, so `buildKey` supplies what a record and a stored row are compared by.
 */
const INFOS: KeyedRecordRules<typeof INFO, AppInfo> = {
  tableName: INFO,
  buildKey: buildAppInfoKey,
  transformer: transformInfoRecord,
};

/** Stores what belongs to the app itself and to no server. */
export class AppDataOperator extends BaseDataOperator {
  async handleInfo({info, prepareRecordsOnly}: HandlerArgs<'info', AppInfo>) {
    // The rows have to be loaded first, because `prepareKeyedRecords` gets them as a finished list
    // and not as a query.
    const stored = await this.database.table(INFO).fetch();
    const models = prepareKeyedRecords(this.database, INFOS, received('handleInfo', {info}), stored);
    return this.finish('handleInfo', prepareRecordsOnly, models);
  }

  handleGlobal({globals, prepareRecordsOnly}: HandlerArgs<'globals', IdValue>) {
    return this.handleRecords('handleGlobal', {globals}, prepareRecordsOnly, {
      tableName: GLOBAL,
      transformer: transformValueRecord,
    });
  }
}

function transformInfoRecord(row: Editable<InfoModel>, info: AppInfo) {
  row.versionNumber = info.version_number;
  row.buildNumber = info.build_number;
  row.createdAt = info.created_at;
}
