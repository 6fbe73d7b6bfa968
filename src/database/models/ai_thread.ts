import {AGENTS_TABLES} from '@/constants/database';
import {number, string, tableSchema} from '@/database/records/columns';
import {model} from '@/database/records/model';

const {AI_THREAD} = AGENTS_TABLES;

const AiThreadSchema = tableSchema(AI_THREAD, {
  message: string,
  title: string,
  /** The direct channel with the agent. */
  channelId: string.indexed,
  replyCount: number,
  updateAt: number.indexed,
});

/** A conversation with an agent. The id is that of its root post. */
export class AiThreadModel extends model(AiThreadSchema) {}

declare module '@/database/records/tables' {
  interface Tables {
    [AI_THREAD]: AiThreadModel;
  }
}
