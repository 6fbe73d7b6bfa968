import {QX_TABLES} from '@/constants/database';
import {number, string, tableSchema} from '@/database/records/columns';
import {model} from '@/database/records/model';

const {INFO} = QX_TABLES.APP;

const InfoSchema = tableSchema(INFO, {
  buildNumber: string,
  /** When this version was last started. */
  createdAt: number,
  versionNumber: string,
});

/** A version of the app that has run on this device. */
export class InfoModel extends model(InfoSchema) {
  static staysInMemory = true;
}

declare module '@/database/records/tables' {
  interface Tables {
    [INFO]: InfoModel;
  }
}
