/*
 * Creates and changes teams and moves users in and out of them, keeping team membership, channel
 * membership and client events in step. Joining stores the memberships first and then announces
 * them in the user's channels of that team. Leaving marks the team membership as deleted but
 * removes the channel memberships outright.
 */
import {General} from '@/constants/general';
import type {RawChannel} from '@/types/channel';
import type {RawTeam, RawTeamMembership} from '@/types/team';
import type {RawUser} from '@/types/user';

import {toJson} from '../http/json';
import {channelsOf, isGuest, isTeamMember} from './access';
import {saveChannel} from './channel';
import {publish} from './events';
import {newId} from './ids';
import {saveMember} from './member';
import {createSystemPost} from './post';
import {memberRoles} from './role';
import type {ChatState} from './state';

/** Every team has its default channel from the start. */
export function createTeam(state: ChatState, fields: Partial<RawTeam>): RawTeam {
  const {id = newId(), name = id} = fields;
  const now = state.clock.now();
  const team = state.teams.save({
    id,
    name,
    display_name: name,
    description: '',
    type: 'O',
    create_at: now,
    update_at: now,
    delete_at: 0,
    allow_open_invite: true,
    allowed_domains: '',
    invite_id: newId(),
    group_constrained: false,
    last_team_icon_update: 0,
    ...fields,
  });
  if (!findChannelByName(state, id, General.DEFAULT_CHANNEL)) {
    saveChannel(state, {team_id: id, name: General.DEFAULT_CHANNEL, display_name: 'Town Square'});
  }
  return team;
}

export function updateTeam(state: ChatState, team: RawTeam, changes: Partial<RawTeam>): RawTeam {
  // Read before the assignment below, which overwrites delete_at on the same object.
  const wasArchived = team.delete_at > 0;
  Object.assign(team, changes, {update_at: state.clock.now()});
  const lifeChange = wasArchived ? 'restore_team' : 'delete_team';
  // Only crossing between zero and non-zero is a change of life: 0 to 5 gives delete_team, 5 to 0
  // gives restore_team, and 5 to 7 is a plain update_team.
  const name = wasArchived === team.delete_at > 0 ? 'update_team' : lifeChange;
  publish(state, name, {team: toJson(team)}, {team_id: team.id});
  return team;
}

/** Makes somebody a member of the team and its default channel without telling anybody. */
export function saveTeamMember(
  state: ChatState,
  team: RawTeam,
  user: RawUser,
  {isAdmin = false} = {},
): RawTeamMembership {
  const channel = findChannelByName(state, team.id, General.DEFAULT_CHANNEL);
  // Guests join the team without its default channel.
  if (channel && !isGuest(user)) {
    saveMember(state, channel, user, {isAdmin});
  }
  const roles = memberRoles('team', {isGuest: isGuest(user), isAdmin});
  return state.teamMembers.set(team.id, user.id, {team_id: team.id, user_id: user.id, delete_at: 0, ...roles});
}

export function addToTeam(state: ChatState, team: RawTeam, user: RawUser): RawTeamMembership {
  const known = state.teamMembers.get(team.id, user.id);
  // A current member is returned without events or posts. A former one goes on, and saving sets
  // delete_at back to 0.
  if (known && !known.delete_at) {
    return known;
  }
  const member = saveTeamMember(state, team, user);
  const ids = {team_id: team.id, user_id: user.id};
  publish(state, 'added_to_team', ids, {user_id: user.id});
  // Looked up after saving, so that the default channel just joined is among them.
  for (const channel of channelsInTeam(state, team, user)) {
    publish(state, 'user_added', ids, {channel_id: channel.id});
    createSystemPost(state, user, channel.id, {type: 'system_join_team', message: `${user.username} joined the team.`});
  }
  return member;
}

export function removeFromTeam(state: ChatState, team: RawTeam, user: RawUser): void {
  const member = state.teamMembers.get(team.id, user.id);
  // Somebody who is not a current member causes no event and keeps their earlier deletion time.
  if (!member || !isTeamMember(state, team.id, user.id)) {
    return;
  }
  publish(state, 'leave_team', {team_id: team.id, user_id: user.id}, {team_id: team.id});
  member.delete_at = state.clock.now();
  for (const channel of channelsInTeam(state, team, user)) {
    // Goes for each of the team's channels, while the farewell appears only in the default one.
    state.channelMembers.delete(channel.id, user.id);
    if (channel.name === General.DEFAULT_CHANNEL) {
      createSystemPost(state, user, channel.id, {
        type: 'system_leave_team',
        message: `${user.username} left the team.`,
      });
    }
  }
}

export function findChannelByName(state: ChatState, teamId: string, name: string): RawChannel | undefined {
  // A channel with an empty team_id matches whichever team is asked for, and the first match wins.
  return state.channels.all().find((channel) => channel.name === name && [teamId, ''].includes(channel.team_id));
}

function channelsInTeam(state: ChatState, team: RawTeam, user: RawUser): RawChannel[] {
  // Compares the team strictly, so channels that belong to no team are left untouched when
  // somebody joins or leaves.
  return channelsOf(state, user.id).filter((channel) => channel.team_id === team.id);
}
