/*
 * Looks up, creates, edits, converts, archives and restores channels. Routes first obtain the
 * channel or team through an access helper that also checks a permission, then validate the input,
 * and only then call the state functions that make the change. The checks on names, lengths and
 * kinds of channel are shared by several routes, and checkOrdinary is exported for other routes as
 * well.
 */
import {General} from '@/constants/general';
import {ServerErrors} from '@/constants/server_errors';
import type {ChannelStats, RawChannel} from '@/types/channel';

import {ApiError, found, invalid} from '../http/errors';
import {created, OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {
  demand,
  editableChannel,
  isConversation,
  isGuest,
  isTeamMember,
  permittedTeam,
  privacyOf,
  readableChannel,
  teamsOf,
  usersIn,
  writableChannel,
} from '../state/access';
import {
  archiveChannel,
  createChannel,
  openDirectChannel,
  openGroupChannel,
  restoreChannel,
  updateChannel,
} from '../state/channel';
import {isLive} from '../state/collections';
import {publish} from '../state/events';
import {createSystemPost} from '../state/post';
import {postsIn} from '../state/post_view';
import type {ChatState} from '../state/state';
import {findChannelByName} from '../state/team';
import {timezoneOf} from '../state/user';

/**
 * Counts the caller too, since the group route adds them before measuring: 3 means the caller and
 * two others.
 */
const GROUP_SIZE = {min: 3, max: 8};
const MAX_LENGTHS = [
  ['display_name', 64],
  ['header', 1024],
  ['purpose', 250],
] as const;

export const channelRoutes = [
  route('GET /channels/:channelId', (context) => readableChannel(context, context.params.channelId)),
  route('GET /teams/:teamId/channels/name/:name', (context) => channelNamed(context, context.params.teamId)),
  route('GET /teams/name/:teamName/channels/name/:name', (context) =>
    channelNamed(context, context.state.teams.requireWhere((team) => team.name === context.params.teamName).id),
  ),
  route('GET /channels/:channelId/stats', (context): ChannelStats => {
    const {state, me, params} = context;
    // Also refuses a channel the caller may not read, so it has to come before the posts are
    // counted.
    const members = membersOf(context);
    const posts = postsIn(state, params.channelId, me.id);
    return {
      channel_id: params.channelId,
      member_count: members.length,
      guest_count: members.filter(isGuest).length,
      pinnedpost_count: posts.filter((post) => post.is_pinned).length,
      files_count: posts.flatMap((post) => post.file_ids ?? []).length,
    };
  }),
  route('GET /channels/:channelId/timezones', (context) =>
    [...new Set(membersOf(context).map(timezoneOf))].filter(Boolean),
  ),
  route('GET /channels/:channelId/common_teams', commonTeams),
  route('GET /channels/:channelId/access_control/attributes', (context) => {
    readableChannel(context, context.params.channelId);
    return {};
  }),

  route('POST /channels', (context) => {
    const {state, me, body} = context;
    const type = body.field('type').oneOf(['O', 'P']);
    // The permission's name is built from the requested type, which is why the type is limited to
    // O or P first.
    const team = permittedTeam(context, body.field('team_id').text(), `create_${privacyOf({type})}_channel`);
    // The explicit fields come after the spread so that they win over it. The name is read again
    // because readChannel treats it as optional.
    const fields = {...readChannel(context), name: body.field('name').text(), type, team_id: team.id};
    checkName(state, team.id, fields.name);
    return created(createChannel(state, me, fields));
  }),
  route('POST /channels/direct', (context) => {
    const {state, me, body} = context;
    demand(context, 'create_direct_channel');
    const ids = body.texts();
    // The caller must be one of the two ids. Sending their own id twice is accepted: no other id
    // is then found below, and the channel is opened with themselves.
    if (ids.length !== 2 || !ids.includes(me.id)) {
      throw invalid('user_ids');
    }
    return created(openDirectChannel(state, me, state.users.require(ids.find((id) => id !== me.id) ?? me.id)));
  }),
  route('POST /channels/group', (context) => {
    const {state, me, body} = context;
    demand(context, 'create_group_channel');
    // Duplicates are removed before the size is checked, so the caller plus the same id sent twice
    // makes two users and is refused. An unknown id fails before the size is looked at.
    const users = [...new Set([me.id, ...body.texts()])].map((id) => state.users.require(id));
    if (users.length < GROUP_SIZE.min || users.length > GROUP_SIZE.max) {
      throw invalid('user_ids');
    }
    return created(openGroupChannel(state, users));
  }),

  route('PUT /channels/:channelId', changeChannel),
  route('PUT /channels/:channelId/patch', changeChannel),
  route('PUT /channels/:channelId/privacy', (context) => {
    const {state, me, params, body} = context;
    const type = body.field('privacy').oneOf(['O', 'P']);
    // The two directions need different permissions: closing a channel takes the conversion
    // permission, opening one takes manage_team.
    const channel = writableChannel(
      context,
      params.channelId,
      type === 'P' ? 'convert_public_channel_to_private' : 'manage_team',
    );
    checkOrdinary(channel);
    // Must precede the system post and the return, which both read the new type from this same
    // channel object.
    updateChannel(state, channel, {type}, me);
    publish(state, 'channel_converted', {channel_id: channel.id}, {team_id: channel.team_id});
    createSystemPost(state, me, channel.id, {
      type: 'system_convert_channel',
      message: `This channel is now ${privacyOf(channel)}.`,
    });
    return channel;
  }),
  route('POST /channels/:channelId/convert_to_channel', (context) => {
    const {state, me, params, body} = context;
    const channel = readableChannel(context, params.channelId);
    const team = permittedTeam(context, body.field('team_id').text(), 'create_private_channel');
    // Only a group conversation can be converted, and only into a team that all of its live
    // members share. The team is compared by identity, not by id.
    if (channel.type !== 'G' || !commonTeams(context).includes(team)) {
      throw invalid('channel');
    }
    const name = body.field('name').text();
    checkName(state, team.id, name);
    // The same channel is updated, not replaced: it becomes private and gains a team and a name.
    return updateChannel(state, channel, {...readChannel(context), name, type: 'P', team_id: team.id}, me);
  }),
  route('DELETE /channels/:channelId', (context) => {
    const {state, me, params} = context;
    // The channel is fetched before the access check because the permission to ask for depends on
    // whether it is open or private.
    const channel = state.channels.require(params.channelId);
    checkOrdinary(writableChannel(context, channel.id, `delete_${privacyOf(channel)}_channel`));
    archiveChannel(state, channel, me);
    return OK;
  }),
  route('POST /channels/:channelId/restore', (context) => {
    const {state, me, params} = context;
    const channel = state.channels.require(params.channelId);
    demand(context, 'manage_team', channel);
    if (isLive(channel)) {
      throw new ApiError(400, 'api.channel.restore_channel.restored.app_error', 'The channel is not archived.');
    }
    restoreChannel(state, channel, me);
    return channel;
  }),
];

/** Conversations and a team's default channel cannot be left, archived or made private. */
export function checkOrdinary(channel: RawChannel): void {
  if (isConversation(channel) || channel.name === General.DEFAULT_CHANNEL) {
    throw new ApiError(
      400,
      'api.channel.default_or_direct.app_error',
      'This cannot be done with this kind of channel.',
    );
  }
}

function channelNamed(context: Context<'name'>, teamId: string): RawChannel {
  const channel = findChannelByName(context.state, teamId, context.params.name);
  // An archived channel is reported as not found unless the query sets include_deleted.
  const isWanted = channel && (isLive(channel) || context.query.flag('include_deleted'));
  return readableChannel(context, found(isWanted ? channel : undefined, 'channel').id);
}

/**
 * Users who are no longer live are dropped, so they count neither in the statistics nor when
 * common teams are worked out.
 */
function membersOf(context: Context<'channelId'>) {
  return usersIn(context.state, readableChannel(context, context.params.channelId).id).filter(isLive);
}

function commonTeams(context: Context<'channelId'>) {
  const {state, me} = context;
  const members = membersOf(context);
  // Starts from the caller's teams and keeps those to which every live member belongs. One member
  // outside a team is enough to rule it out.
  return teamsOf(state, me.id).filter((team) => members.every((user) => isTeamMember(state, team.id, user.id)));
}

function changeChannel(context: Context<'channelId'>): RawChannel {
  const {state, me, params} = context;
  const channel = editableChannel(context, params.channelId);
  const changes = readChannel(context);
  // In a conversation only the header and autotranslation can change. Other fields are ignored
  // without an error, and a field that was not sent keeps its current value.
  if (isConversation(channel)) {
    const {header = channel.header, autotranslation = channel.autotranslation} = changes;
    return updateChannel(state, channel, {header, autotranslation}, me);
  }
  // The name is checked only when it differs. Otherwise a client sending back the unchanged name
  // would be refused as a duplicate of the channel itself, and the default channel could not be
  // edited with its name included.
  if (changes.name !== undefined && changes.name !== channel.name) {
    checkOrdinary(channel);
    checkName(state, channel.team_id, changes.name);
  }
  return updateChannel(state, channel, changes, me);
}

function readChannel({body}: Context): Partial<RawChannel> {
  const texts = body.textFields('name', 'display_name', 'header', 'purpose');
  // Counts code points, not UTF-16 units, so an emoji made of a surrogate pair counts as one. A
  // display name of 64 passes and one of 65 is refused, with the first field over its limit named
  // in the error.
  const [tooLong] = MAX_LENGTHS.find(([field, length]) => Array.from(texts[field] ?? '').length > length) ?? [];
  if (tooLong) {
    throw invalid(tooLong);
  }
  const autotranslation = body.field('autotranslation');
  // Autotranslation is added only when given, so that leaving it out does not switch it off.
  return {...texts, ...(autotranslation.isGiven && {autotranslation: autotranslation.flag()})};
}

function checkName(state: ChatState, teamId: string, name: string): void {
  // Allows 1 to 64 characters: a lowercase letter or digit, then up to 63 more that may include _
  // and -. So a_b-1 passes, while -ab and Ab do not.
  if (!/^[a-z0-9][a-z0-9_-]{0,63}$/.test(name)) {
    throw invalid('name');
  }
  if (findChannelByName(state, teamId, name)) {
    throw new ApiError(
      400,
      ServerErrors.DUPLICATE_CHANNEL_NAME,
      'A channel with that name already exists on the same team.',
    );
  }
}
