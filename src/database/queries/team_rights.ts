// What the user may do in the current team.
import {combineLatest, distinctUntilChanged, map, type Observable, switchMap} from 'rxjs';

import {General} from '@/constants/general';
import {Permissions} from '@/constants/permissions';
import type {Database} from '@/database/records/database';
import {select} from '@/utils/select';

import {observeConfigBooleanValue, observeConfigValue} from './config';
import {observePermissionForTeam} from './role';
import {observeCurrentTeam} from './team';
import {observeCurrentUser} from './user';

export function observeCanJoinChannels(database: Database): Observable<boolean> {
  return observeMay(database, Permissions.JOIN_PUBLIC_CHANNELS, {fallback: true});
}

export function observeCanCreateChannels(database: Database): Observable<boolean> {
  return combineLatest([observeCanCreatePublicChannels(database), observeCanCreatePrivateChannels(database)]).pipe(
    map(([publicOnes, privateOnes]) => publicOnes || privateOnes),
    distinctUntilChanged(),
  );
}

export function observeCanCreatePublicChannels(database: Database): Observable<boolean> {
  return observeMay(database, Permissions.CREATE_PUBLIC_CHANNEL, {fallback: true});
}

export function observeCanCreatePrivateChannels(database: Database): Observable<boolean> {
  return observeMay(database, Permissions.CREATE_PRIVATE_CHANNEL);
}

export function observeCanInvitePeople(database: Database): Observable<boolean> {
  return combineLatest([
    observeMay(database, Permissions.ADD_USER_TO_TEAM),
    observeMay(database, Permissions.INVITE_GUEST),
    observeConfigBooleanValue(database, 'EnableGuestAccounts'),
  ]).pipe(
    map(([members, guests, hasGuestAccounts]) => members || (guests && hasGuestAccounts)),
    distinctUntilChanged(),
  );
}

/** Whether conversations can be started only with members of the team. */
export function observeRestrictDirectMessage(database: Database): Observable<boolean> {
  return select(
    observeConfigValue(database, 'RestrictDirectMessage'),
    (value) => value !== General.RESTRICT_DIRECT_MESSAGE_ANY,
  );
}

/** `fallback` holds while the team or the user is not stored. */
function observeMay(database: Database, permission: string, {fallback = false} = {}) {
  return combineLatest([observeCurrentTeam(database), observeCurrentUser(database)]).pipe(
    switchMap(([team, user]) => observePermissionForTeam(database, team, user, permission, fallback)),
    distinctUntilChanged(),
  );
}
