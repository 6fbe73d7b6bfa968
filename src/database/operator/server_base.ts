import {QX_TABLES} from '@/constants/database';
import type {RoleModel} from '@/database/models/role';
import type {Editable} from '@/database/records/model';
import type {RawCustomEmoji} from '@/types/emoji';
import type {FileInfo} from '@/types/file';
import type {RawRole} from '@/types/role';

import {BaseDataOperator, type HandlerArgs} from './base';
import {prepareCustomEmojis} from './custom_emoji';
import {FILES} from './file';
import {received} from './input';
import {collectModels} from './models';
import {prepareDeletes, prepareRecords} from './pipeline';
import {prepareReactions, type ReactionsOfPost} from './reaction';
import {type IdValue, transformValueRecord} from './value';

const {CONFIG, ROLE, SYSTEM} = QX_TABLES.SERVER;

type ConfigValue = IdValue<string | undefined>;

/** The handlers of the tables that belong to no single subject. */
export class ServerDataOperatorBase extends BaseDataOperator {
  handleRole({roles, prepareRecordsOnly}: HandlerArgs<'roles', RawRole>) {
    return this.handleRecords('handleRole', {roles}, prepareRecordsOnly, {
      tableName: ROLE,
      transformer: transformRoleRecord,
    });
  }

  handleCustomEmojis({emojis, prepareRecordsOnly}: HandlerArgs<'emojis', RawCustomEmoji>) {
    const raws = received('handleCustomEmojis', {emojis});
    return this.finish('handleCustomEmojis', prepareRecordsOnly, prepareCustomEmojis(this.database, raws));
  }

  handleSystem({systems, prepareRecordsOnly}: HandlerArgs<'systems', IdValue>) {
    return this.handleRecords('handleSystem', {systems}, prepareRecordsOnly, {
      tableName: SYSTEM,
      transformer: transformValueRecord,
    });
  }

  handleConfigs({
    configs = [],
    configsToDelete = [],
    prepareRecordsOnly,
  }: HandlerArgs<'configs', ConfigValue> & {configsToDelete?: ReadonlyArray<{id: string}>}) {
    const {database} = this;
    const changes = collectModels(database, [
      prepareRecords(database, {tableName: CONFIG, transformer: transformValueRecord}, configs),
      database
        .table(CONFIG)
        .findAll(configsToDelete.map(({id}) => id))
        .then(prepareDeletes),
    ]);
    return this.finish('handleConfigs', prepareRecordsOnly, changes);
  }

  /** Each list is all that its post has, unless `skipSync` is set: then reactions are only added. */
  handleReactions({
    postsReactions,
    skipSync = false,
    prepareRecordsOnly,
  }: HandlerArgs<'postsReactions', ReactionsOfPost> & {skipSync?: boolean}) {
    const lists = received('handleReactions', {postsReactions});
    return this.finish('handleReactions', prepareRecordsOnly, prepareReactions(this.database, lists, skipSync));
  }

  handleFiles({files, prepareRecordsOnly}: HandlerArgs<'files', FileInfo>) {
    return this.handleRecords('handleFiles', {files}, prepareRecordsOnly, FILES);
  }
}

function transformRoleRecord(row: Editable<RoleModel>, role: RawRole) {
  row.name = role.name;
  row.permissions = role.permissions;
}
