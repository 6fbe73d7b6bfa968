import {QX_TABLES} from '@/constants/database';
import {string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {MY_TEAM, TEAM} = QX_TABLES.SERVER;

const MyTeamSchema = tableSchema(MY_TEAM, {
  roles: string,
});

/** A team of which the user is a member. The id is the team's. */
export class MyTeamModel extends model(MyTeamSchema) {
  static associations = {[TEAM]: belongsTo('id')};
  static staysInMemory = true;
}

declare module '@/database/records/tables' {
  interface Tables {
    [MY_TEAM]: MyTeamModel;
  }
}
