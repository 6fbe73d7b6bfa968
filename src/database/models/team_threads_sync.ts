import {QX_TABLES} from '@/constants/database';
import {number, tableSchema} from '@/database/records/columns';
import {model} from '@/database/records/model';

const {TEAM_THREADS_SYNC} = QX_TABLES.SERVER;

const TeamThreadsSyncSchema = tableSchema(TEAM_THREADS_SYNC, {
  /** The list of all threads reaches back to here. */
  earliest: number,
  /** The next synchronisation asks for the threads changed since then. */
  latest: number,
});

/** The stretch of a team's threads that has been loaded. The id is the team's. */
export class TeamThreadsSyncModel extends model(TeamThreadsSyncSchema) {}

declare module '@/database/records/tables' {
  interface Tables {
    [TEAM_THREADS_SYNC]: TeamThreadsSyncModel;
  }
}
