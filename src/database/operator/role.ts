/*
 * Stores roles through the inherited `handleRecords`, to which it gives just the table and a
 * transformer that copies name and permissions; it sets no rule of its own for when a stored role
 * is updated or deleted.
 */
import {QX_TABLES} from '@/constants/database';
import type {RoleModel} from '@/database/models/role';
import type {Editable} from '@/database/records/model';
import type {RawRole} from '@/types/role';

import type {HandlerArgs} from './base';
import {ServerDataOperatorBase} from './server_base';

export class RoleHandler extends ServerDataOperatorBase {
  handleRole({roles, prepareRecordsOnly}: HandlerArgs<'roles', RawRole>) {
    return this.handleRecords('handleRole', {roles}, prepareRecordsOnly, {
      tableName: QX_TABLES.SERVER.ROLE,
      transformer: transformRoleRecord,
    });
  }
}

function transformRoleRecord(row: Editable<RoleModel>, role: RawRole) {
  row.name = role.name;
  row.permissions = role.permissions;
}
