import {QX_TABLES} from '@/constants/database';
import {json, tableSchema} from '@/database/records/columns';
import {model} from '@/database/records/model';
import {safeParseJSON} from '@/utils/json';

const {GLOBAL} = QX_TABLES.APP;

const GlobalSchema = tableSchema(GLOBAL, {
  value: json(safeParseJSON),
});

/** A value that belongs to the device. Its id is one of `GLOBAL_IDENTIFIERS` or of `Tutorial`. */
export class GlobalModel extends model(GlobalSchema) {
  static staysInMemory = true;
}

declare module '@/database/records/tables' {
  interface Tables {
    [GLOBAL]: GlobalModel;
  }
}
