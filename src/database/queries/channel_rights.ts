/*
 * Works out what the current user may do with a channel. `observeChannelRights` gathers the facts
 * from the database and from the caller's calls policy, and `deriveChannelRights` turns them into
 * booleans without any reading of its own, so the rules can be tested on plain objects. A change
 * of the channel, the user or the current team starts the gathering anew, while a change of a
 * grant or a setting only derives the rights again.
 */
import {combineLatest, map, type Observable, of, switchMap} from 'rxjs';

import {General} from '@/constants/general';
import {Permissions} from '@/constants/permissions';
import type {ChannelModel} from '@/database/models/channel';
import type {UserModel} from '@/database/models/user';
import type {Database} from '@/database/records/database';
import {isDefaultChannel, isDMorGM} from '@/utils/channel';
import {isMinimumServerVersion} from '@/utils/server_version';
import {isSystemAdmin} from '@/utils/user';

import {observeChannel} from './channel';
import {observeConfigBooleanValue, observeConfigValue} from './config';
import {
  observeCanManageChannelAutotranslations,
  observeCanManageChannelMembers,
  observeCanManageChannelSettings,
  observeCanManageSharedChannel,
  observePermissionForChannel,
  observePermissionForTeam,
  permissionIn,
} from './role';
import {observeCurrentTeamId} from './system';
import {observeCurrentUser, observeUserIsChannelAdmin, observeUserIsTeamAdmin} from './user';

/** What the channel settings offer the current user. */
type ChannelRights = ReturnType<typeof deriveChannelRights>;

/** The part of the calls plugin's configuration that says who may switch calls on and off. */
export type CallsPolicy = {pluginEnabled: boolean; DefaultEnabled: boolean; AllowEnableCalls: boolean};

/**
 * All that the rules may look at. The keys of `granted` come from `grantsOf`, so a grant added
 * there becomes a required fact here.
 */
export type RightsFacts = {
  channel: Pick<ChannelModel, 'name' | 'type' | 'deleteAt'>;
  user: Pick<UserModel, 'roles' | 'isGuest'>;
  version: string | undefined;
  calls: CallsPolicy;
  isSharingEnabled: boolean;
  /** What the user's roles and memberships give. */
  granted: Record<keyof ReturnType<typeof grantsOf>, boolean>;
};

const DELETE_CHANNEL = {inPublic: Permissions.DELETE_PUBLIC_CHANNEL, inPrivate: Permissions.DELETE_PRIVATE_CHANNEL};

/** Nothing while the channel or the user is not stored. */
export function observeChannelRights(
  database: Database,
  channelId: string,
  calls: Observable<CallsPolicy>,
): Observable<ChannelRights | undefined> {
  return combineLatest([
    observeChannel(database, channelId),
    observeCurrentUser(database),
    observeCurrentTeamId(database),
  ]).pipe(
    switchMap(([channel, user, currentTeamId]) => {
      if (!channel || !user) {
        return of(undefined);
      }
      // Nothing is emitted until each of these sources has given a value. That includes `calls`:
      // if the caller's stream stays silent, no rights appear at all.
      return combineLatest({
        calls,
        version: observeConfigValue(database, 'Version'),
        isSharingEnabled: observeConfigBooleanValue(database, 'ExperimentalSharedChannels'),
        granted: combineLatest(grantsOf(database, channel, user, channel.teamId || currentTeamId)),
      }).pipe(map((facts) => deriveChannelRights({channel, user, ...facts})));
    }),
  );
}

/**
 * A grant is necessary but seldom enough, as the kind and state of the channel count too. A
 * channel with `deleteAt` 0 can at most be archived and one with `deleteAt` 5 at most unarchived,
 * never both. Unarchiving asks for the right to manage the team, not for the one to delete the
 * channel.
 */
export function deriveChannelRights(facts: RightsFacts) {
  const {channel, user, granted} = facts;
  const isTeamChannel = !isDMorGM(channel);
  const isArchived = channel.deleteAt > 0;
  return {
    canManageSettings: granted.manageSettings,
    canManageAutotranslations: granted.manageAutotranslations,
    canManageSharedChannel: facts.isSharingEnabled && granted.share,
    canConvert: channel.type === General.OPEN_CHANNEL && !isDefaultChannel(channel) && granted.convert,
    canConvertGM: channel.type === General.GM_CHANNEL && !user.isGuest && isMinimumServerVersion(facts.version, 9, 1),
    canArchive: isTeamChannel && !isArchived && canLeaveChannel(channel, user) && granted.delete,
    canUnarchive: isTeamChannel && isArchived && granted.manageTeam,
    canEnableDisableCalls: maySwitchCalls(facts),
  };
}

/**
 * Without a user, the default channel cannot be left.
 */
export function canLeaveChannel(channel: {name: string}, user?: {isGuest: boolean}): boolean {
  return !isDefaultChannel(channel) || Boolean(user?.isGuest);
}

/**
 * False while no user is stored. A later change of the user replaces the stream of the previous
 * one.
 */
export function observeCanAddMembers(database: Database, channelId: string): Observable<boolean> {
  return observeCurrentUser(database).pipe(
    switchMap((user) => (user ? observeCanManageChannelMembers(database, channelId, user) : of(false))),
  );
}

/**
 * One stream for each grant. The keys also shape `RightsFacts`, so renaming one reaches the rules
 * and their tests.
 */
function grantsOf(database: Database, channel: ChannelModel, user: UserModel, teamId: string) {
  const inChannel = (permission: string) => observePermissionForChannel(database, channel, user, permission, false);
  return {
    manageSettings: observeCanManageChannelSettings(database, channel.id, user),
    manageAutotranslations: observeCanManageChannelAutotranslations(database, channel.id, user),
    share: observeCanManageSharedChannel(database, channel.id, user),
    convert: inChannel(Permissions.CONVERT_PUBLIC_CHANNEL_TO_PRIVATE),
    delete: inChannel(permissionIn(DELETE_CHANNEL, channel)),
    manageTeam: observePermissionForTeam(database, {id: teamId}, user, Permissions.MANAGE_TEAM, false),
    channelAdmin: observeUserIsChannelAdmin(database, user.id, channel.id),
    teamAdmin: observeUserIsTeamAdmin(database, user.id, teamId),
  };
}

/**
 * A channel admin with `DefaultEnabled` off may switch calls on 7.5.0 but not on 11.0.0, provided
 * that `AllowEnableCalls` is on.
 */
function maySwitchCalls({calls, version, channel, user, granted}: RightsFacts): boolean {
  if (!calls.pluginEnabled) {
    return false;
  }
  const runsServer = isSystemAdmin(user.roles);
  // In a direct or group message any participant counts as running the channel.
  const runsChannel = granted.channelAdmin || isDMorGM(channel);
  // Before 7.6 a system admin is not bound by `AllowEnableCalls`, `DefaultEnabled` has no say, and
  // being a team admin does not help.
  if (!isMinimumServerVersion(version, 7, 6)) {
    return runsServer || (calls.AllowEnableCalls && runsChannel);
  }
  // From 7.6 on `AllowEnableCalls` binds system admins too. `DefaultEnabled` holds back the others
  // only.
  return calls.AllowEnableCalls && (runsServer || (calls.DefaultEnabled && (runsChannel || granted.teamAdmin)));
}
