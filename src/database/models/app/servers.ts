import {QX_TABLES} from '@/constants/database';
import {number, string, tableSchema} from '@/database/records/columns';
import {model} from '@/database/records/model';

const {SERVERS} = QX_TABLES.APP;

/** Empty as a rule; "zero-persistence" keeps the data in memory only; "wiped": it was erased after a time offline. */
export type PersistenceFlag = '' | 'zero-persistence' | 'wiped';

const ServersSchema = tableSchema(SERVERS, {
  /** Empty while the data is kept in memory only. */
  dbPath: string,
  displayName: string,
  /** The server's `DiagnosticId`, by which notifications name it. Empty while signed out. */
  identifier: string.indexed,
  /** 0 until the server is made active, and again when signed out. */
  lastActiveAt: number.indexed,
  url: string.indexed,
  persistenceFlag: string.of<PersistenceFlag>(),
});

/** A server that the user has added. Only the database manager writes these rows. */
export class ServersModel extends model(ServersSchema) {
  static staysInMemory = true;
}

declare module '@/database/records/tables' {
  interface Tables {
    [SERVERS]: ServersModel;
  }
}
