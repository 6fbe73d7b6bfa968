import {combineLatest, map, type Observable, type ObservedValueOf, of, switchMap} from 'rxjs';

import {General} from '@/constants/general';
import {Permissions} from '@/constants/permissions';
import type {ChannelModel} from '@/database/models/channel';
import {observeChannel} from '@/database/queries/channel';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeCustomProfileAttributesByUserId, observeCustomProfileFields} from '@/database/queries/custom_profile';
import {observeCustomProfileAttributesEnabled} from '@/database/queries/features';
import {observeIsMilitaryTime} from '@/database/queries/preference';
import {observeCanManageChannelMembers, observePermissionForChannel} from '@/database/queries/role';
import {observeCurrentTeamId, observeCurrentUserId} from '@/database/queries/system';
import {
  observeCurrentUser,
  observeUser,
  observeUserIsChannelAdmin,
  observeUserIsTeamAdmin,
} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {isDefaultChannel} from '@/utils/channel';
import {
  convertProfileAttributesToCustomAttributes,
  type CustomAttribute,
  sortCustomProfileAttributes,
} from '@/utils/custom_profile';
import {getUserIdFromChannelName} from '@/utils/user';

export type Profile = ObservedValueOf<ReturnType<typeof observeProfile>>;

/** Who the user is, also in that channel and its team, and what the current user may do about it. */
export function observeProfile(database: Database, userId: string, channelId = '') {
  const channel = observeChannel(database, channelId);
  const channelAndMe = combineLatest([channel, observeCurrentUser(database)]);
  const currentUserId = observeCurrentUserId(database);
  const teamId = combineLatest([channel, observeCurrentTeamId(database)], (found, current) => found?.teamId || current);
  return combineLatest({
    user: observeUser(database, userId),
    currentUserId,
    teamId,
    isChannelAdmin: observeUserIsChannelAdmin(database, userId, channelId),
    isTeamAdmin: teamId.pipe(switchMap((id) => observeUserIsTeamAdmin(database, userId, id))),
    isDefaultChannel: channel.pipe(map(isDefaultChannel)),
    isDirectMessageWithUser: combineLatest([channel, currentUserId, of(userId)], isDirectMessageWithViewedUser),
    canManageAndRemoveMembers: channelAndMe.pipe(
      switchMap(([found, me]) => (found && me ? observeCanManageChannelMembers(database, found.id, me) : of(false))),
    ),
    canChangeMemberRoles: channelAndMe.pipe(
      switchMap(([found, me]) =>
        observePermissionForChannel(database, found, me, Permissions.MANAGE_CHANNEL_ROLES, true),
      ),
    ),
    enableCustomAttributes: observeCustomProfileAttributesEnabled(database),
    enablePostIconOverride: observeConfigBooleanValue(database, 'EnablePostIconOverride'),
    enablePostUsernameOverride: observeConfigBooleanValue(database, 'EnablePostUsernameOverride'),
    hideGuestTags: observeConfigBooleanValue(database, 'HideGuestTags'),
    isCustomStatusEnabled: observeConfigBooleanValue(database, 'EnableCustomUserStatuses'),
    isMilitaryTime: observeIsMilitaryTime(database),
  });
}

/** Editing one's own profile stores an empty value for every field. Those are left out. */
export function observeShownAttributes(database: Database, userId: string): Observable<CustomAttribute[]> {
  return combineLatest([
    observeCustomProfileAttributesByUserId(database, userId),
    observeCustomProfileFields(database),
  ]).pipe(
    map(([values, fields]) =>
      convertProfileAttributesToCustomAttributes(values, fields, sortCustomProfileAttributes, {useDisplayType: true}),
    ),
    map((attributes) => attributes.filter(({value}) => value.trim())),
  );
}

function isDirectMessageWithViewedUser(channel: ChannelModel | undefined, currentUserId: string, userId: string) {
  return channel?.type === General.DM_CHANNEL && getUserIdFromChannelName(currentUserId, channel.name) === userId;
}
