import {QX_TABLES} from '@/constants/database';
import {string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {THREAD, THREAD_PARTICIPANT, USER} = QX_TABLES.SERVER;

const ThreadParticipantSchema = tableSchema(THREAD_PARTICIPANT, {
  threadId: string.indexed,
  userId: string.indexed,
});

/** Somebody who took part in a thread. The id is the thread's, a hyphen and the user's. */
export class ThreadParticipantModel extends model(ThreadParticipantSchema) {
  static associations = {[THREAD]: belongsTo('threadId'), [USER]: belongsTo('userId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [THREAD_PARTICIPANT]: ThreadParticipantModel;
  }
}
