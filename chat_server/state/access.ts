import type {RawChannel} from '@/types/channel';
import type {RawPost} from '@/types/post';
import type {RawTeam} from '@/types/team';
import type {RawUser} from '@/types/user';

import {ApiError, forbidden, notFound} from '../http/errors';
import {isLive} from './collections';
import type {Permission} from './role';
import type {ChatState} from './state';

type Asker = {state: ChatState; me: RawUser};

/** Whether one of the user's roles in the system, the team or the channel grants the permission. */
export function can({state, me}: Asker, permission: Permission, scope?: RawChannel | RawTeam): boolean {
  const channel = scope && 'total_msg_count' in scope ? scope : undefined;
  const teamMember = scope && state.teamMembers.get(channel ? channel.team_id : scope.id, me.id);
  const channelMember = channel && state.channelMembers.get(channel.id, me.id);
  return [me, teamMember && isLive(teamMember) ? teamMember : undefined, channelMember]
    .flatMap((holder) => holder?.roles.split(' ') ?? [])
    .some((name) => state.roles.get(name)?.permissions.includes(permission));
}

export function demand(asker: Asker, permission: Permission, scope?: RawChannel | RawTeam): void {
  if (!can(asker, permission, scope)) {
    throw forbidden();
  }
}

/** The user whom a path names: the asker, or anybody for an administrator. */
export function ownUser(asker: Asker & {params: {userId: string}}): RawUser {
  if (asker.params.userId !== asker.me.id) {
    demand(asker, 'edit_other_users');
  }
  return asker.state.users.require(asker.params.userId);
}

export function permittedTeam(asker: Asker, teamId: string, permission: Permission = 'view_team'): RawTeam {
  const team = asker.state.teams.require(teamId);
  demand(asker, permission, team);
  return team;
}

export function canRead(asker: Asker, channel: RawChannel): boolean {
  return can(asker, 'read_channel', channel) || (channel.type === 'O' && can(asker, 'read_public_channel', channel));
}

export function readableChannel(asker: Asker, channelId: string): RawChannel {
  const channel = asker.state.channels.require(channelId);
  if (!canRead(asker, channel)) {
    throw forbidden();
  }
  return channel;
}

/** A channel that is not archived and in which the asker has the permission. */
export function writableChannel(asker: Asker, channelId: string, permission: Permission): RawChannel {
  const channel = asker.state.channels.require(channelId);
  demand(asker, permission, channel);
  if (!isLive(channel)) {
    throw new ApiError(400, 'api.channel.archived.app_error', 'This channel has been archived.');
  }
  return channel;
}

/** A channel whose name, header and purpose the asker may change. In a conversation, every member may. */
export function editableChannel(asker: Asker, channelId: string): RawChannel {
  const channel = asker.state.channels.require(channelId);
  return writableChannel(
    asker,
    channelId,
    isConversation(channel) ? 'read_channel' : `manage_${privacyOf(channel)}_channel_properties`,
  );
}

export function readablePost(asker: Asker, postId: string): RawPost {
  const post = asker.state.posts.require(postId);
  readableChannel(asker, post.channel_id);
  if (!isLive(post)) {
    throw notFound('post');
  }
  return post;
}

/** The word by which permissions tell the two kinds of channel apart. */
export function privacyOf({type}: Pick<RawChannel, 'type'>): 'public' | 'private' {
  return type === 'O' ? 'public' : 'private';
}

export function isConversation({type}: RawChannel): boolean {
  return type === 'D' || type === 'G';
}

export function isGuest(user: RawUser): boolean {
  return user.roles.split(' ').includes('system_guest');
}

export function isTeamMember(state: ChatState, teamId: string, userId: string): boolean {
  const member = state.teamMembers.get(teamId, userId);
  return member !== undefined && isLive(member);
}

export function teamsOf(state: ChatState, userId: string): RawTeam[] {
  return state.teams.all().filter((team) => isLive(team) && isTeamMember(state, team.id, userId));
}

/** The user's channels, archived ones too. With a team: its own and the conversations, which belong to every team. */
export function channelsOf(state: ChatState, userId: string, teamId = ''): RawChannel[] {
  return state.channels
    .all()
    .filter((channel) => state.channelMembers.has(channel.id, userId))
    .filter((channel) => !teamId || !channel.team_id || channel.team_id === teamId);
}

export function usersIn(state: ChatState, channelId: string): RawUser[] {
  return state.users.pick(state.channelMembers.keysOf(channelId));
}
