/*
 * Lists and searches channels, for the caller's own sidebar, for a team and for administrators.
 * Team routes start from readableIn, which decides what may be offered and sorts it, and then
 * narrow the result to open, live or archived channels. Searches end in called, which matches the
 * term and cuts the list, so the order given to it decides which matches survive.
 */
import type {RawChannel} from '@/types/channel';

import {type Context, route} from '../http/router';
import {
  can,
  canRead,
  channelsOf,
  demand,
  isConversation,
  ownUser,
  permittedTeam,
  teamsOf,
  usersIn,
} from '../state/access';
import {isLive} from '../state/collections';
import {matchesTerm} from '../state/words';

/**
 * Limits the search and autocomplete answers; the plain lists are paged by the query instead.
 */
const MAX_RESULTS = 50;

export const channelListRoutes = [
  route('GET /users/:userId/channels', (context) => myChannels(context)),
  route('GET /users/:userId/teams/:teamId/channels', (context) =>
    myChannels(context, permittedTeam(context, context.params.teamId).id),
  ),
  route('GET /channels', (context) => {
    const {state, query} = context;
    demand(context, 'manage_system');
    const channels = state.channels.all().filter((channel) => !isConversation(channel));
    // The shape of the answer depends on the flag: an object with the total before paging, or a
    // bare page.
    return query.flag('include_total_count')
      ? {channels: query.page(channels), total_count: channels.length}
      : query.page(channels);
  }),
  route('GET /teams/:teamId/channels', (context) => context.query.page(teamChannels(context).filter(isOpen))),
  route('GET /teams/:teamId/channels/deleted', (context) =>
    context.query.page(teamChannels(context).filter(isArchived)),
  ),
  route('GET /teams/:teamId/channels/managed_categories', (context) => {
    // Only categories of channels offered to the caller in this team are returned.
    const ids = new Set(teamChannels(context).map((channel) => channel.id));
    return Object.fromEntries([...context.state.managedCategories].filter(([channelId]) => ids.has(channelId)));
  }),

  route('GET /teams/:teamId/channels/autocomplete', (context) =>
    called(teamChannels(context).filter(isLive), context.query.text('name')),
  ),
  route('GET /teams/:teamId/channels/search_autocomplete', (context) => {
    const {state, me, params, query} = context;
    const channels = channelsOf(state, me.id, permittedTeam(context, params.teamId).id).map((channel) => {
      // A direct channel is offered under the other person's username, or the caller's own if
      // there is nobody else in it. The name goes on a copy, so the stored channel keeps its
      // display name, and the term is then matched against the username.
      const teammate = channel.type === 'D' && (usersIn(state, channel.id).find((user) => user !== me) ?? me);
      return teammate ? {...channel, display_name: teammate.username} : channel;
    });
    return called(channels, query.text('name'));
  }),
  route('POST /teams/:teamId/channels/search', (context) =>
    called(teamChannels(context).filter(isOpen), context.body.field('term').text()),
  ),
  route('POST /teams/:teamId/channels/search_archived', (context) =>
    called(teamChannels(context).filter(isArchived), context.body.field('term').text()),
  ),
  route('POST /channels/search', (context) => {
    const {state, me, body} = context;
    // An empty list means all of the caller's teams. Ids of teams they are not in have no effect.
    const teamIds = body.field('team_ids').texts();
    const channels = teamsOf(state, me.id)
      .filter((team) => teamIds.length === 0 || teamIds.includes(team.id))
      .flatMap((team) => readableIn(context, team.id))
      .filter((channel) => isLive(channel) || body.field('deleted').flag());
    return called(channels, body.field('term').text());
  }),
];

function myChannels(context: Context<'userId'>, teamId = ''): RawChannel[] {
  const {state, query} = context;
  // An archived channel is kept only if the client asks for them and it was archived at or after
  // last_delete_at. With 1000, a delete_at of 1000 is kept and 999 is dropped.
  const isWanted = (channel: RawChannel) =>
    isLive(channel) || (query.flag('include_deleted') && channel.delete_at >= query.number('last_delete_at'));
  // Channels of an archived team are dropped. A channel whose team is not found, such as one
  // without a team, passes.
  return channelsOf(state, ownUser(context).id, teamId).filter(
    (channel) => isWanted(channel) && !state.teams.get(channel.team_id)?.delete_at,
  );
}

function teamChannels(context: Context<'teamId'>): RawChannel[] {
  return readableIn(context, permittedTeam(context, context.params.teamId).id);
}

/** By name. Even an administrator is offered only the private channels that they are in. */
function readableIn(context: Context, teamId: string): RawChannel[] {
  const {state, me} = context;
  // Being readable is not enough: the caller must be a member, or the channel must be open and
  // list_team_channels granted. Sorting works on the new array made by the filters, not on the
  // stored list.
  return state.channels
    .all()
    .filter((channel) => channel.team_id === teamId && canRead(context, channel))
    .filter(
      (channel) =>
        state.channelMembers.has(channel.id, me.id) ||
        (channel.type === 'O' && can(context, 'list_team_channels', channel)),
    )
    .sort((a, b) => a.display_name.localeCompare(b.display_name));
}

/**
 * A conversation is matched by its display name alone. The cut to 50 comes after matching, so
 * channels that do not match take up no places.
 */
function called(channels: RawChannel[], term: string): RawChannel[] {
  return channels
    .filter((channel) => matchesTerm(term, channel.display_name, isConversation(channel) ? '' : channel.name))
    .slice(0, MAX_RESULTS);
}

function isOpen(channel: RawChannel): boolean {
  return channel.type === 'O' && isLive(channel);
}

/**
 * Unlike isOpen this accepts private channels too, so archived private ones that the caller
 * belongs to are listed.
 */
function isArchived(channel: RawChannel): boolean {
  return !isLive(channel);
}
