import type {RawChannel} from '@/types/channel';
import type {ClientLicense} from '@/types/config';
import type {RawTeam} from '@/types/team';
import type {RawUser} from '@/types/user';

import {toJson} from '../http/json';
import {channelsOf, isGuest, isTeamMember, teamsOf, usersIn} from './access';
import {updateChannel} from './channel';
import {publish} from './events';
import {removeFromChannel, updateChannelMember} from './member';
import {memberRoles, type Permission} from './role';
import type {ChatState} from './state';
import {requireMember} from './unread';
import {presentUser} from './user';

// What an administrator changes in the server's own console. The app has no requests for it, and only hears of it.

/** A guest is one in every team and channel. Other users learn of the new roles by the changed profile. */
export function changeRoles(state: ChatState, user: RawUser, roles: string): void {
  const wasGuest = isGuest(user);
  Object.assign(user, {roles, update_at: state.clock.now()});
  publish(state, 'user_role_updated', {user_id: user.id, roles}, {user_id: user.id});
  publish(state, 'user_updated', (viewerId) => ({user: presentUser(user, viewerId)}), {omitUserId: user.id});
  if (wasGuest !== isGuest(user)) {
    teamsOf(state, user.id).forEach((team) => changeTeamRoles(state, team, user));
    for (const {id} of channelsOf(state, user.id)) {
      updateChannelMember(state, requireMember(state, id, user.id), memberRoles('channel', {isGuest: !wasGuest}));
    }
  }
}

export function changeTeamRoles(state: ChatState, team: RawTeam, user: RawUser, {isAdmin = false} = {}): void {
  const roles = memberRoles('team', {isGuest: isGuest(user), isAdmin});
  const member = state.teamMembers.set(team.id, user.id, {
    team_id: team.id,
    user_id: user.id,
    delete_at: 0,
    ...roles,
  });
  publish(state, 'memberrole_updated', {member: toJson(member)}, {user_id: user.id});
}

/** Gives the role this permission, or takes it away. */
export function togglePermission(state: ChatState, roleName: string, permission: Permission): void {
  const role = state.roles.get(roleName);
  if (role) {
    const others = role.permissions.filter((name) => name !== permission);
    role.permissions = others.length < role.permissions.length ? others : [...others, permission];
    publish(state, 'role_updated', {role: toJson(role)});
  }
}

/** Whoever is not in the other team loses the channel. */
export function moveChannel(state: ChatState, channel: RawChannel, team: RawTeam, actor: RawUser): void {
  usersIn(state, channel.id)
    .filter((user) => !isTeamMember(state, team.id, user.id))
    .forEach((user) => removeFromChannel(state, channel, user, actor));
  updateChannel(state, channel, {team_id: team.id}, actor);
}

/** Gives the server another license. Clients get no event about that. */
export function changeLicense(state: ChatState, changes: ClientLicense): void {
  Object.assign(state.license, changes);
}

/** Turns the plugin on, or off if there is no version. */
export function setPlugin(state: ChatState, id: string, version: string): void {
  const manifest = {id, version};
  if (version) {
    state.pluginManifests.save(manifest);
  } else {
    state.pluginManifests.delete(id);
  }
  publish(state, version ? 'plugin_enabled' : 'plugin_disabled', {manifest});
}
