import {combineLatest, distinctUntilChanged, map, type Observable, of, switchMap} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {General} from '@/constants/general';
import {Permissions} from '@/constants/permissions';
import type {ChannelModel} from '@/database/models/channel';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {isDefaultChannel, isDMorGM} from '@/utils/channel';
import {hasPermission} from '@/utils/role';

import {observeConfigBooleanValue} from './config';
import {findOrNothing} from './find';

const {CHANNEL, MY_CHANNEL, MY_TEAM, ROLE} = QX_TABLES.SERVER;

/** Whoever has roles: a user, or the current user's membership of a team or channel. */
type RoleHolder = {roles: string};

/** A right that has one name in public channels and another in all others. */
export type ChannelRight = {inPublic: string; inPrivate: string};

const MANAGE_MEMBERS: ChannelRight = {
  inPublic: Permissions.MANAGE_PUBLIC_CHANNEL_MEMBERS,
  inPrivate: Permissions.MANAGE_PRIVATE_CHANNEL_MEMBERS,
};
const MANAGE_PROPERTIES: ChannelRight = {
  inPublic: Permissions.MANAGE_PUBLIC_CHANNEL_PROPERTIES,
  inPrivate: Permissions.MANAGE_PRIVATE_CHANNEL_PROPERTIES,
};
const MANAGE_TRANSLATION: ChannelRight = {
  inPublic: Permissions.MANAGE_PUBLIC_CHANNEL_AUTO_TRANSLATION,
  inPrivate: Permissions.MANAGE_PRIVATE_CHANNEL_AUTO_TRANSLATION,
};

export function queryRoles(database: Database) {
  return database.table(ROLE);
}

export function getRoleById(database: Database, roleId: string) {
  return findOrNothing(database, ROLE, roleId);
}

export function queryRolesByNames(database: Database, names: readonly string[]) {
  return database.table(ROLE).where({name: oneOf(names)});
}

// The streams below read the user's own roles as they are at that moment: build a new one when the user changes.

export function observePermissionForTeam(
  database: Database,
  team: {id: string} | undefined,
  user: RoleHolder | undefined,
  permission: string,
  fallback: boolean,
): Observable<boolean> {
  return team && user ? observeGranted(database, permission, [of(user), myTeam(database, team.id)]) : of(fallback);
}

export function observePermissionForChannel(
  database: Database,
  channel: {id: string; teamId: string} | undefined,
  user: RoleHolder | undefined,
  permission: string,
  fallback: boolean,
): Observable<boolean> {
  if (!channel || !user) {
    return of(fallback);
  }
  const myChannel = database.table(MY_CHANNEL).where({id: channel.id}).observeFirst();
  return observeGranted(database, permission, [of(user), myChannel, myTeam(database, channel.teamId)]);
}

export function observePermissionForPost(
  database: Database,
  post: {channelId: string},
  user: RoleHolder | undefined,
  permission: string,
  fallback: boolean,
): Observable<boolean> {
  return answerForChannel(database, post.channelId, (channel) =>
    observePermissionForChannel(database, channel, user, permission, fallback),
  );
}

export function observeCanManageChannelMembers(database: Database, channelId: string, user?: RoleHolder) {
  return answerForChannel(database, channelId, (channel) =>
    isManageable(channel) && !isDefaultChannel(channel)
      ? observePermissionForChannel(database, channel, user, permissionIn(MANAGE_MEMBERS, channel), true)
      : of(false),
  );
}

export function observeCanManageChannelSettings(database: Database, channelId: string, user?: RoleHolder) {
  return answerForChannel(database, channelId, (channel) =>
    isManageable(channel)
      ? observePermissionForChannel(database, channel, user, permissionIn(MANAGE_PROPERTIES, channel), true)
      : of(false),
  );
}

export function observeCanManageSharedChannel(database: Database, channelId: string, user?: RoleHolder) {
  return answerForChannel(database, channelId, (channel) =>
    isManageable(channel)
      ? observePermissionForChannel(database, channel, user, Permissions.MANAGE_SHARED_CHANNELS, false)
      : of(false),
  );
}

export function observeCanManageChannelAutotranslations(database: Database, channelId: string, user?: RoleHolder) {
  const mayManage = answerForChannel(database, channelId, (channel) => {
    if (!channel || channel.deleteAt) {
      return of(false);
    }
    return isDMorGM(channel)
      ? observeConfigBooleanValue(database, 'RestrictDMAndGMAutotranslation').pipe(map((restricted) => !restricted))
      : observePermissionForChannel(database, channel, user, permissionIn(MANAGE_TRANSLATION, channel), false);
  });
  return observeConfigBooleanValue(database, 'EnableAutoTranslation').pipe(
    switchMap((isEnabled) => (isEnabled ? mayManage : of(false))),
    distinctUntilChanged(),
  );
}

function observeGranted(database: Database, permission: string, holders: Array<Observable<RoleHolder | undefined>>) {
  return combineLatest(holders).pipe(
    map((rows) => rows.map((row) => row?.roles ?? '').join(' ')),
    // A membership changes with every message; its roles hardly ever do.
    distinctUntilChanged(),
    switchMap((names) => queryRolesByNames(database, names.split(' ').filter(Boolean)).observe(['permissions'])),
    map((roles) => hasPermission(roles, permission)),
    distinctUntilChanged(),
  );
}

function myTeam(database: Database, teamId: string): Observable<RoleHolder | undefined> {
  return teamId ? database.table(MY_TEAM).where({id: teamId}).observeFirst() : of(undefined);
}

function answerForChannel(
  database: Database,
  channelId: string,
  answer: (channel: ChannelModel | undefined) => Observable<boolean>,
): Observable<boolean> {
  return database.table(CHANNEL).where({id: channelId}).observeFirst().pipe(switchMap(answer), distinctUntilChanged());
}

function isManageable(channel: ChannelModel | undefined): channel is ChannelModel {
  return channel !== undefined && channel.deleteAt === 0 && !isDMorGM(channel);
}

export function permissionIn(right: ChannelRight, channel: ChannelModel): string {
  return channel.type === General.OPEN_CHANNEL ? right.inPublic : right.inPrivate;
}
