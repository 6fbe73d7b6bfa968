import {QX_TABLES} from '@/constants/database';
import {boolean, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {TEAM, TEAM_MEMBERSHIP, USER} = QX_TABLES.SERVER;

const TeamMembershipSchema = tableSchema(TEAM_MEMBERSHIP, {
  teamId: string.indexed,
  userId: string.indexed,
  schemeAdmin: boolean,
});

/** Somebody's membership of a team. The id is the team's, a hyphen and the user's. */
export class TeamMembershipModel extends model(TeamMembershipSchema) {
  static associations = {[TEAM]: belongsTo('teamId'), [USER]: belongsTo('userId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [TEAM_MEMBERSHIP]: TeamMembershipModel;
  }
}
