import {combineLatest, distinctUntilChanged, map, type Observable, switchMap} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {General} from '@/constants/general';
import type {UserModel} from '@/database/models/user';
import {above, anyOf, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {name, sql} from '@/database/records/sql';
import {getTeammateNameDisplaySetting} from '@/utils/preference';
import {select} from '@/utils/select';

import {observeConfigValue} from './config';
import {findOrNothing} from './find';
import {queryDisplayNamePreferences} from './preference';
import {getCurrentUserId, observeCurrentUserId} from './system';

const {CHANNEL, CHANNEL_MEMBERSHIP, MY_CHANNEL, TEAM_MEMBERSHIP, USER} = QX_TABLES.SERVER;

export function getUserById(database: Database, userId: string): Promise<UserModel | undefined> {
  return findOrNothing(database, USER, userId);
}

export function observeUser(database: Database, userId: string): Observable<UserModel | undefined> {
  return database.table(USER).where({id: userId}).observeFirst();
}

export async function getCurrentUser(database: Database): Promise<UserModel | undefined> {
  return getUserById(database, await getCurrentUserId(database));
}

export function observeCurrentUser(database: Database): Observable<UserModel | undefined> {
  return observeCurrentUserId(database).pipe(switchMap((userId) => observeUser(database, userId)));
}

export function observeCurrentUserRoles(database: Database): Observable<string | undefined> {
  return select(observeCurrentUser(database), (user) => user?.roles);
}

export function queryAllUsers(database: Database) {
  return database.table(USER);
}

export function queryUsersById(database: Database, userIds: readonly string[]) {
  return database.table(USER).where({id: oneOf(userIds)});
}

export function queryUsersByUsername(database: Database, usernames: readonly string[]) {
  return database.table(USER).where({username: oneOf(usernames)});
}

export function queryUsersByIdsOrUsernames(
  database: Database,
  userIds: readonly string[],
  usernames: readonly string[],
) {
  return database.table(USER).where(anyOf({id: oneOf(userIds)}, {username: oneOf(usernames)}));
}

export function observeDeactivatedUsers(database: Database): Observable<Map<string, UserModel>> {
  return database
    .table(USER)
    .where({deleteAt: above(0)})
    .observe()
    .pipe(map((users) => new Map(users.map((user) => [user.id, user]))));
}

export function observeUserIsTeamAdmin(database: Database, userId: string, teamId: string): Observable<boolean> {
  const membership = database.table(TEAM_MEMBERSHIP).where({id: `${teamId}-${userId}`});
  return isAdmin(membership.observeFirst());
}

export function observeUserIsChannelAdmin(database: Database, userId: string, channelId: string): Observable<boolean> {
  const membership = database.table(CHANNEL_MEMBERSHIP).where({id: `${channelId}-${userId}`});
  return isAdmin(membership.observeFirst());
}

/** Those of the users with whom a direct conversation is stored, the last visited first. */
export function getUsersFromDMSorted(database: Database, userIds: readonly string[]): Promise<UserModel[]> {
  const partners = sql`
    SELECT member.user_id FROM ${name(CHANNEL_MEMBERSHIP)} member
    JOIN ${name(CHANNEL)} conversation ON conversation.id = member.channel_id
    JOIN ${name(MY_CHANNEL)} mine ON mine.id = conversation.id
    WHERE conversation.type = ${General.DM_CHANNEL} AND member.user_id IN ${userIds}
    GROUP BY member.user_id ORDER BY MAX(mine.last_viewed_at) DESC`;
  return database
    .table(USER)
    .select(partners)
    .fetch()
    .catch(() => []);
}

export function observeTeammateNameDisplay(database: Database): Observable<string> {
  return combineLatest([
    queryDisplayNamePreferences(database).observe(['value']),
    observeConfigValue(database, 'LockTeammateNameDisplay'),
    observeConfigValue(database, 'TeammateNameDisplay'),
  ]).pipe(map((inputs) => getTeammateNameDisplaySetting(...inputs)));
}

export function observeIsUserLanguageSupportedByAutotranslation(database: Database): Observable<boolean> {
  return combineLatest([observeCurrentUser(database), observeConfigValue(database, 'AutoTranslationLanguages')]).pipe(
    map(([user, languages = '']) => Boolean(user?.locale && languages.split(',').includes(user.locale))),
    distinctUntilChanged(),
  );
}

function isAdmin(membership: Observable<{schemeAdmin: boolean} | undefined>): Observable<boolean> {
  return select(membership, (row) => row?.schemeAdmin ?? false);
}
