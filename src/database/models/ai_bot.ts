import {AGENTS_TABLES} from '@/constants/database';
import {json, number, string, tableSchema} from '@/database/records/columns';
import {model} from '@/database/records/model';
import {safeParseJSONStringArray} from '@/utils/json';

const {AI_BOT} = AGENTS_TABLES;

const AiBotSchema = tableSchema(AI_BOT, {
  displayName: string,
  username: string,
  lastIconUpdate: number,
  dmChannelId: string.indexed,
  /** 0 lets all use the agent, 1 only those listed, 2 all but those. Likewise `userAccessLevel`. */
  channelAccessLevel: number,
  channelIds: json(safeParseJSONStringArray),
  userAccessLevel: number,
  userIds: json(safeParseJSONStringArray),
  teamIds: json(safeParseJSONStringArray),
});

/** An agent that the server offers. The id is that of its user. */
export class AiBotModel extends model(AiBotSchema) {}

declare module '@/database/records/tables' {
  interface Tables {
    [AI_BOT]: AiBotModel;
  }
}
