import {QX_TABLES} from '@/constants/database';
import {boolean, number, string, tableSchema} from '@/database/records/columns';
import {hasMany, model} from '@/database/records/model';

const {CATEGORY, CHANNEL, MY_TEAM, TEAM, TEAM_CHANNEL_HISTORY, TEAM_MEMBERSHIP, TEAM_SEARCH_HISTORY} = QX_TABLES.SERVER;

const TeamSchema = tableSchema(TEAM, {
  isAllowOpenInvite: boolean,
  description: string,
  displayName: string,
  /** The handle, as it stands in links. */
  name: string,
  updateAt: number,
  type: string,
  allowedDomains: string,
  isGroupConstrained: boolean,
  lastTeamIconUpdatedAt: number,
  inviteId: string,
});

/** A team that the client knows. The user is a member where there is a MyTeam row too. */
export class TeamModel extends model(TeamSchema) {
  static associations = {
    [CATEGORY]: hasMany('teamId'),
    [CHANNEL]: hasMany('teamId'),
    [MY_TEAM]: hasMany('id'),
    [TEAM_CHANNEL_HISTORY]: hasMany('id'),
    [TEAM_MEMBERSHIP]: hasMany('teamId'),
    [TEAM_SEARCH_HISTORY]: hasMany('teamId'),
  };
  static staysInMemory = true;

  get myTeam() {
    return this.related(MY_TEAM);
  }

  get teamChannelHistory() {
    return this.related(TEAM_CHANNEL_HISTORY);
  }

  get members() {
    return this.related(TEAM_MEMBERSHIP);
  }

  get teamSearchHistories() {
    return this.related(TEAM_SEARCH_HISTORY);
  }

  get categories() {
    return this.related(CATEGORY);
  }

  get channels() {
    return this.related(CHANNEL);
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [TEAM]: TeamModel;
  }
}
