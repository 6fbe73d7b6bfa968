/*
 * Reads and changes who is in a channel and the settings of each membership. Adding and removing
 * go through admit and dismiss, which hold the permission rules and are exported so that other
 * ways of joining or leaving obey the same ones. Settings routes fetch the membership first, which
 * fails for a non-member, and then pass a partial change to updateChannelMember.
 */
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import type {RawUser} from '@/types/user';

import {ApiError, invalid} from '../http/errors';
import {created, OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {
  channelsOf,
  demand,
  isConversation,
  isTeamMember,
  ownUser,
  permittedTeam,
  privacyOf,
  readableChannel,
  writableChannel,
} from '../state/access';
import {addToChannel, removeFromChannel, updateChannelMember} from '../state/member';
import {memberRoles} from '../state/role';
import {requireMember, viewChannel} from '../state/unread';
import {checkOrdinary} from './channel';

export const channelMemberRoutes = [
  route('GET /users/:userId/channel_members', (context) => context.query.page(myMemberships(context))),
  route('GET /users/:userId/teams/:teamId/channels/members', (context) =>
    myMemberships(context, permittedTeam(context, context.params.teamId).id),
  ),
  route('GET /channels/:channelId/members', (context) => context.query.page(membersOf(context))),
  route('GET /channels/:channelId/members/:userId', (context) =>
    requireMember(context.state, readableChannel(context, context.params.channelId).id, context.params.userId),
  ),
  route('POST /channels/:channelId/members/ids', (context) => {
    // Ids that are not members of the channel are left out of the answer without an error.
    const ids = new Set(context.body.texts());
    return membersOf(context).filter((member) => ids.has(member.user_id));
  }),

  route('POST /channels/:channelId/members', (context) => {
    const {state, params, body} = context;
    return created(
      admit(context, state.channels.require(params.channelId), state.users.require(body.field('user_id').text())),
    );
  }),
  route('DELETE /channels/:channelId/members/:userId', (context) => {
    const {state, params} = context;
    dismiss(context, state.channels.require(params.channelId), state.users.require(params.userId));
    return OK;
  }),

  route('POST /channels/members/:userId/view', (context) => {
    const {state, body} = context;
    const user = ownUser(context);
    // Empty ids are dropped, so a client with no previous channel may send an empty one.
    const ids = Object.values(body.textFields('channel_id', 'prev_channel_id')).filter(Boolean);
    // Each id is checked before any view is recorded, so one unreadable channel fails the whole
    // request with nothing marked. A channel that is readable but not joined is skipped, and its
    // id is missing from the times returned.
    const viewed = ids
      .map((id) => readableChannel(context, id))
      .filter(({id}) => state.channelMembers.has(id, user.id));
    return {
      ...OK,
      last_viewed_at_times: Object.fromEntries(
        viewed.map((channel) => [channel.id, viewChannel(state, channel, user.id)]),
      ),
    };
  }),
  route('PUT /channels/:channelId/members/:userId/notify_props', (context) => {
    const member = ownMembership(context);
    // The two ids are taken out so that they are not stored as notification settings. The rest is
    // laid over the current settings, so those not sent keep their values.
    const {channel_id: _channelId, user_id: _userId, ...changes} = context.body.textFields<string>();
    updateChannelMember(context.state, member, {notify_props: {...member.notify_props, ...changes}});
    return OK;
  }),
  route('PUT /channels/:channelId/members/:userId/autotranslation', (context) => {
    const autotranslation_disabled = context.body.field('autotranslation_disabled').flag();
    updateChannelMember(context.state, ownMembership(context), {autotranslation_disabled});
    return OK;
  }),
  route('PUT /channels/:channelId/members/:userId/schemeRoles', (context) => {
    const {state, params, body} = context;
    // Here the member may be somebody else, so the permission to manage roles is demanded rather
    // than ownership. Only the admin flag comes from the request; guest status is carried over
    // from the membership.
    const member = requireMember(
      state,
      writableChannel(context, params.channelId, 'manage_channel_roles').id,
      params.userId,
    );
    updateChannelMember(
      state,
      member,
      memberRoles('channel', {isGuest: member.scheme_guest, isAdmin: body.field('scheme_admin').flag()}),
    );
    return OK;
  }),
];

/**
 * Adds a user after checking, in order, the permission, the kind of channel and the team. The
 * order decides which error a caller sees when several apply.
 */
export function admit(context: Context, channel: RawChannel, user: RawUser): RawChannelMembership {
  const {state, me} = context;
  // Only adding oneself to an open channel counts as joining. Adding oneself to a private channel
  // needs the same permission as adding anybody else.
  const isJoining = user === me && channel.type === 'O';
  writableChannel(
    context,
    channel.id,
    isJoining ? 'join_public_channels' : `manage_${privacyOf(channel)}_channel_members`,
  );
  if (isConversation(channel)) {
    throw invalid('channel');
  }
  if (!isTeamMember(state, channel.team_id, user.id)) {
    throw new ApiError(400, 'app.team.get_member.missing.app_error', `${user.username} is not a member of the team.`);
  }
  return addToChannel(state, channel, user, me);
}

/**
 * Anyone who can read a channel may leave it, but removing another user takes the permission to
 * manage members. checkOrdinary then rules out conversations and the default channel for both
 * cases.
 */
export function dismiss(context: Context, channel: RawChannel, user: RawUser): void {
  const {state, me} = context;
  demand(context, user === me ? 'read_channel' : `manage_${privacyOf(channel)}_channel_members`, channel);
  checkOrdinary(channel);
  // Called for its throw alone, so that a user who is not in the channel is never passed on for
  // removal.
  requireMember(state, channel.id, user.id);
  removeFromChannel(state, channel, user, me);
}

function myMemberships(context: Context<'userId'>, teamId = ''): RawChannelMembership[] {
  const {state} = context;
  const user = ownUser(context);
  // Gives one membership for each channel, in the order of channelsOf. A channel without one would
  // fail the whole list.
  return channelsOf(state, user.id, teamId).map((channel) => requireMember(state, channel.id, user.id));
}

function membersOf(context: Context<'channelId'>): RawChannelMembership[] {
  return context.state.channelMembers.valuesOf(readableChannel(context, context.params.channelId).id);
}

/**
 * The user in the path has to pass ownUser, so the settings routes that use this do not accept a
 * membership by user id alone.
 */
function ownMembership(context: Context<'channelId' | 'userId'>): RawChannelMembership {
  return requireMember(context.state, context.params.channelId, ownUser(context).id);
}
