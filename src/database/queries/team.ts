import {combineLatest, map, type Observable, switchMap} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {Preferences} from '@/constants/preference';
import type {TeamModel} from '@/database/models/team';
import {has, not, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {DEFAULT_LOCALE} from '@/utils/locale';
import {selectDefaultTeam, sortTeamsByUserPreference} from '@/utils/team';

import {getConfigValue} from './config';
import {findOrNothing} from './find';
import {queryPreferencesByCategoryAndName} from './preference';
import {getCurrentTeamId, observeCurrentTeamId} from './system';
import {getCurrentUser} from './user';

const {MY_TEAM, TEAM, TEAM_SEARCH_HISTORY} = QX_TABLES.SERVER;
const {TEAMS_ORDER} = Preferences.CATEGORIES;

export function getTeamById(database: Database, teamId: string) {
  return findOrNothing(database, TEAM, teamId);
}

export function observeTeam(database: Database, teamId: string) {
  return database.table(TEAM).where({id: teamId}).observeFirst();
}

export async function getCurrentTeam(database: Database) {
  return getTeamById(database, await getCurrentTeamId(database));
}

export function observeCurrentTeam(database: Database) {
  return observeCurrentTeamId(database).pipe(switchMap((teamId) => observeTeam(database, teamId)));
}

function queryTeamByName(database: Database, name: string) {
  return database.table(TEAM).where({name});
}

export function getTeamByName(database: Database, name: string) {
  return queryTeamByName(database, name).fetchFirst();
}

export function queryJoinedTeams(database: Database) {
  return database.table(TEAM).where(has(queryMyTeams(database).where({id: not('')})));
}

/** In the order that the user gave them, the rest by name. */
export function observeSortedJoinedTeams(database: Database): Observable<TeamModel[]> {
  return combineLatest([
    queryJoinedTeams(database).observe(['displayName']),
    queryPreferencesByCategoryAndName(database, TEAMS_ORDER).observeFirst(),
  ]).pipe(map(([teams, order]) => sortTeamsByUserPreference(teams, DEFAULT_LOCALE, order?.value)));
}

export function queryMyTeams(database: Database) {
  return database.table(MY_TEAM);
}

export function queryMyTeamsByIds(database: Database, teamIds: readonly string[]) {
  return database.table(MY_TEAM).where({id: oneOf(teamIds)});
}

export function getMyTeamById(database: Database, teamId: string) {
  return findOrNothing(database, MY_TEAM, teamId);
}

export function observeMyTeam(database: Database, teamId: string) {
  return database.table(MY_TEAM).where({id: teamId}).observeFirst();
}

export function getTeamSearchHistoryById(database: Database, id: string) {
  return findOrNothing(database, TEAM_SEARCH_HISTORY, id);
}

export function queryTeamSearchHistoryByTeamId(database: Database, teamId: string) {
  return database.table(TEAM_SEARCH_HISTORY).where({teamId}).sortBy('createdAt', 'desc');
}

export async function getDefaultTeamId(database: Database, excludedId = ''): Promise<string | undefined> {
  const [teams, user, order, primaryTeam] = await Promise.all([
    queryJoinedTeams(database)
      .where({id: not(excludedId)})
      .fetch(),
    getCurrentUser(database),
    queryPreferencesByCategoryAndName(database, TEAMS_ORDER, '').fetchFirst(),
    getConfigValue(database, 'ExperimentalPrimaryTeam'),
  ]);
  return selectDefaultTeam(teams, user?.locale || DEFAULT_LOCALE, order?.value, primaryTeam)?.id;
}
