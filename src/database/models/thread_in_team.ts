import {QX_TABLES} from '@/constants/database';
import {string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {THREAD, THREADS_IN_TEAM} = QX_TABLES.SERVER;

const ThreadInTeamSchema = tableSchema(THREADS_IN_TEAM, {
  threadId: string.indexed,
  teamId: string.indexed,
});

/** For which team the server has listed a thread. The id is the thread's, a hyphen and the team's. */
export class ThreadInTeamModel extends model(ThreadInTeamSchema) {
  static associations = {[THREAD]: belongsTo('threadId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [THREADS_IN_TEAM]: ThreadInTeamModel;
  }
}
