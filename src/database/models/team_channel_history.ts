import {QX_TABLES} from '@/constants/database';
import {json, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';
import {safeParseJSONStringArray} from '@/utils/json';

const {TEAM, TEAM_CHANNEL_HISTORY} = QX_TABLES.SERVER;

const TeamChannelHistorySchema = tableSchema(TEAM_CHANNEL_HISTORY, {
  /** Newest first. Besides channels it may name the screens of threads, drafts and runs. */
  channelIds: json(safeParseJSONStringArray),
});

/** What was last opened in a team. The id is the team's. */
export class TeamChannelHistoryModel extends model(TeamChannelHistorySchema) {
  static associations = {[TEAM]: belongsTo('id')};

  get team() {
    return this.related(TEAM);
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [TEAM_CHANNEL_HISTORY]: TeamChannelHistoryModel;
  }
}
