import {QX_TABLES} from '@/constants/database';
import {json, string, tableSchema} from '@/database/records/columns';
import {model} from '@/database/records/model';
import {safeParseJSONStringArray} from '@/utils/json';

const {ROLE} = QX_TABLES.SERVER;

const RoleSchema = tableSchema(ROLE, {
  name: string.indexed,
  permissions: json(safeParseJSONStringArray),
});

export class RoleModel extends model(RoleSchema) {
  static staysInMemory = true;
}

declare module '@/database/records/tables' {
  interface Tables {
    [ROLE]: RoleModel;
  }
}
