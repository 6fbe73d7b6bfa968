import {QX_TABLES} from '@/constants/database';
import {number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {TEAM, TEAM_SEARCH_HISTORY} = QX_TABLES.SERVER;

const TeamSearchHistorySchema = tableSchema(TEAM_SEARCH_HISTORY, {
  /** When it was last searched for. */
  createdAt: number,
  displayTerm: string,
  term: string,
  teamId: string.indexed,
});

/** A term that was searched for in a team. */
export class TeamSearchHistoryModel extends model(TeamSearchHistorySchema) {
  static associations = {[TEAM]: belongsTo('teamId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [TEAM_SEARCH_HISTORY]: TeamSearchHistoryModel;
  }
}
