import {QX_TABLES} from '@/constants/database';
import {json, tableSchema} from '@/database/records/columns';
import {model} from '@/database/records/model';
import {safeParseJSON} from '@/utils/json';

const {SYSTEM} = QX_TABLES.SERVER;

const SystemSchema = tableSchema(SYSTEM, {
  value: json(safeParseJSON),
});

/** One value of the client's own state on this server. The id is one of `SYSTEM_IDENTIFIERS`. */
export class SystemModel extends model(SystemSchema) {
  static staysInMemory = true;
}

declare module '@/database/records/tables' {
  interface Tables {
    [SYSTEM]: SystemModel;
  }
}
