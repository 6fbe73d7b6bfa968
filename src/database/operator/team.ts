/*
 * Turns raw team records into rows: teams, memberships, the user's own roles, and the histories of
 * channels and searches. Most handlers only give `handleRecords` a table and rules, and the
 * transformers at the end fill the rows. Searches carry no id, so their handler loads the stored
 * rows of the teams concerned, matches them by a built key and calls `finish` itself. Each handler
 * passes `prepareRecordsOnly` on, and the class keeps no state of its own.
 */
import {QX_TABLES} from '@/constants/database';
import type {MyTeamModel} from '@/database/models/my_team';
import type {TeamModel} from '@/database/models/team';
import type {TeamChannelHistoryModel} from '@/database/models/team_channel_history';
import type {TeamMembershipModel} from '@/database/models/team_membership';
import type {TeamSearchHistoryModel} from '@/database/models/team_search_history';
import {oneOf} from '@/database/records/conditions';
import type {Editable} from '@/database/records/model';
import type {RawTeam, RawTeamMembership} from '@/types/team';

import type {HandlerArgs} from './base';
import {received, setGiven} from './input';
import {buildTeamMembershipKey, buildTeamSearchHistoryKey} from './keys';
import {hasDeleteTime, type KeyedRecordRules, prepareKeyedRecords} from './pipeline';
import {ServerDataOperatorBase} from './server_base';

const {MY_TEAM, TEAM, TEAM_CHANNEL_HISTORY, TEAM_MEMBERSHIP, TEAM_SEARCH_HISTORY} = QX_TABLES.SERVER;

type MyTeam = {id: string; roles: string};
type TeamChannelHistory = {id: string; channel_ids: string[]};
type TeamSearchHistory = {team_id: string; term: string; display_term: string; created_at: number};

/**
 * The transformer is declared further down and can be named here only because function
 * declarations are hoisted. As a `const` it would throw while the module loads.
 */
const SEARCHES: KeyedRecordRules<typeof TEAM_SEARCH_HISTORY, TeamSearchHistory> = {
  tableName: TEAM_SEARCH_HISTORY,
  buildKey: buildTeamSearchHistoryKey,
  transformer: transformTeamSearchHistoryRecord,
};

/** Deletes nothing: a team that the user leaves is deleted elsewhere, together with its channels. */
export class TeamHandler extends ServerDataOperatorBase {
  handleTeam({teams, prepareRecordsOnly}: HandlerArgs<'teams', RawTeam>) {
    return this.handleRecords('handleTeam', {teams}, prepareRecordsOnly, {
      tableName: TEAM,
      transformer: transformTeamRecord,
      // A deleted team that is not stored yet gets no row. This rule does not stop an update of a
      // team that is already stored.
      shouldCreate: (team) => !hasDeleteTime(team),
      // Any difference in time counts, not just a later one. The invite id is compared as well,
      // because it can be missing from the stored row although the times agree: with 500 on both
      // sides, a record that brings a new invite id still updates, and one without an invite id
      // does not.
      shouldUpdate: (stored, team) =>
        stored.updateAt !== team.update_at || (Boolean(team.invite_id) && stored.inviteId !== team.invite_id),
    });
  }

  /**
   * The row id is built from the record, so a membership that arrives again falls on the same row
   * instead of adding a second one.
   */
  handleTeamMemberships({teamMemberships, prepareRecordsOnly}: HandlerArgs<'teamMemberships', RawTeamMembership>) {
    return this.handleRecords('handleTeamMemberships', {teamMemberships}, prepareRecordsOnly, {
      tableName: TEAM_MEMBERSHIP,
      rowId: buildTeamMembershipKey,
      transformer: transformTeamMembershipRecord,
      // A membership that has already ended is not stored as a new row.
      shouldCreate: (member) => !hasDeleteTime(member),
      skipUnchanged: true,
    });
  }

  handleMyTeam({myTeams, prepareRecordsOnly}: HandlerArgs<'myTeams', MyTeam>) {
    return this.handleRecords('handleMyTeam', {myTeams}, prepareRecordsOnly, {
      tableName: MY_TEAM,
      transformer: transformMyTeamRecord,
      skipUnchanged: true,
    });
  }

  handleTeamChannelHistory({
    teamChannelHistories,
    prepareRecordsOnly,
  }: HandlerArgs<'teamChannelHistories', TeamChannelHistory>) {
    return this.handleRecords('handleTeamChannelHistory', {teamChannelHistories}, prepareRecordsOnly, {
      tableName: TEAM_CHANNEL_HISTORY,
      transformer: transformTeamChannelHistoryRecord,
    });
  }

  async handleTeamSearchHistory({
    teamSearchHistories,
    prepareRecordsOnly,
  }: HandlerArgs<'teamSearchHistories', TeamSearchHistory>) {
    const searches = received('handleTeamSearchHistory', {teamSearchHistories});
    // Only the teams named in the searches are read, so rows of other teams take no part in the
    // matching below.
    const stored = await this.database
      .table(TEAM_SEARCH_HISTORY)
      .where({teamId: oneOf(searches.map((search) => search.team_id))})
      .fetch();
    const models = prepareKeyedRecords(this.database, SEARCHES, searches, stored);
    return this.finish('handleTeamSearchHistory', prepareRecordsOnly, models);
  }
}

/**
 * Apart from the invite id, each column is overwritten. The record therefore has to be complete:
 * unlike in a partial update, a field that is left out does not keep its stored value.
 */
function transformTeamRecord(row: Editable<TeamModel>, team: RawTeam) {
  row.isAllowOpenInvite = team.allow_open_invite;
  row.description = team.description;
  row.displayName = team.display_name;
  row.name = team.name;
  row.updateAt = team.update_at;
  row.type = team.type;
  row.allowedDomains = team.allowed_domains;
  // A missing flag is stored as false, and a missing icon time below as 0, so readers of the row
  // need not handle null.
  row.isGroupConstrained = Boolean(team.group_constrained);
  row.lastTeamIconUpdatedAt = team.last_team_icon_update ?? 0;
  // An event for the whole team may leave the invite id out, since not everybody may invite.
  setGiven(row, {inviteId: team.invite_id || null});
}

function transformTeamMembershipRecord(row: Editable<TeamMembershipModel>, member: RawTeamMembership) {
  row.teamId = member.team_id;
  row.userId = member.user_id;
  // A record without `scheme_admin` sets the flag to false; the stored one is not kept.
  row.schemeAdmin = Boolean(member.scheme_admin);
}

function transformMyTeamRecord(row: Editable<MyTeamModel>, myTeam: MyTeam) {
  row.roles = myTeam.roles;
}

function transformTeamChannelHistoryRecord(row: Editable<TeamChannelHistoryModel>, history: TeamChannelHistory) {
  // The list replaces the stored one and is not merged with it, so the caller has to pass the
  // whole history in its final order.
  row.channelIds = history.channel_ids;
}

function transformTeamSearchHistoryRecord(row: Editable<TeamSearchHistoryModel>, search: TeamSearchHistory) {
  row.createdAt = search.created_at;
  row.displayTerm = search.display_term;
  row.term = search.term;
  row.teamId = search.team_id;
}
