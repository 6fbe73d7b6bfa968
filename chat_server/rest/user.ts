/*
 * Answers the requests that look people up, singly, in lists, by search and for autocomplete. The
 * list, search and autocomplete routes share `listUsers`, which checks the given teams and
 * channels, narrows by membership and sorts; each route then adds its own conditions and cuts the
 * result to size. User records leave through `presentUser`, which is given the id of whoever asks.
 * Those who may not view all members get only the people from `knownUserIds`.
 */
import type {RawUser, UserAutocomplete} from '@/types/user';

import {found} from '../http/errors';
import {type Context, route} from '../http/router';
import {
  can,
  canRead,
  channelsOf,
  isConversation,
  isTeamMember,
  permittedTeam,
  readableChannel,
  teamsOf,
  usersIn,
} from '../state/access';
import {isLive} from '../state/collections';
import {findUserByName, presentUser} from '../state/user';
import {matchesTerm} from '../state/words';

type Filter = {inTeam: string; notInTeam: string; inChannel: string; notInChannel: string};

export const userRoutes = [
  route('GET /users/:userId', ({state, me, params}) => presentUser(state.users.require(params.userId), me.id)),
  route('GET /users/username/:username', ({state, me, params}) =>
    presentUser(found(findUserByName(state, params.username), 'user'), me.id),
  ),
  route('GET /users/email/:email', ({state, me, params}) =>
    presentUser(
      state.users.requireWhere((user) => user.email === params.email.toLowerCase()),
      me.id,
    ),
  ),
  route('GET /users/known', (context) => [...knownUserIds(context)].filter((id) => id !== context.me.id)),

  route('POST /users/ids', (context) => {
    const {state, body, query} = context;
    // Without `since`, or with 0, every picked user is returned. Otherwise the change must be
    // strictly later: a user updated at 500 is left out for `since` 500.
    const since = query.number('since');
    return present(
      context,
      state.users.pick(body.texts()).filter((user) => !since || user.update_at > since),
    );
  }),
  route('POST /users/usernames', (context) =>
    present(
      context,
      context.body.texts().flatMap((name) => findUserByName(context.state, name) ?? []),
    ),
  ),
  route('POST /users/group_channels', (context) => {
    const {state, me, body} = context;
    // Channels of another type, or that the asker cannot read, are dropped without an error, so
    // their ids are simply absent from the answer.
    const channels = state.channels
      .pick(body.texts())
      .filter((channel) => channel.type === 'G' && canRead(context, channel));
    // The asker is left out by comparing objects, not ids, so `usersIn` has to hand out the same
    // object as `me`.
    return Object.fromEntries(
      channels.map(({id}) => [
        id,
        present(
          context,
          usersIn(state, id).filter((user) => user !== me),
        ),
      ]),
    );
  }),

  route('GET /users', (context) => {
    const {state, query} = context;
    const inChannel = query.text('in_channel');
    const users = listUsers(context, {
      inTeam: query.text('in_team'),
      notInTeam: query.text('not_in_team'),
      inChannel,
      notInChannel: query.text('not_in_channel'),
    })
      .filter((user) => !query.flag('active') || isLive(user))
      .filter((user) => !query.flag('without_team') || teamsOf(state, user.id).length === 0);
    if (query.text('sort') === 'admin') {
      // Sorting is stable, so within each rank the order by username from `listUsers` remains:
      // ann, bob and the admin zoe become zoe, ann, bob.
      const rank = (user: RawUser) => (state.channelMembers.get(inChannel, user.id)?.scheme_admin ? 0 : 1);
      users.sort((a, b) => rank(a) - rank(b));
    }
    // The page is cut last, as filtering or ranking after it would give short or wrongly ordered
    // pages.
    return present(context, query.page(users));
  }),

  route('POST /users/search', (context) => {
    const {body} = context;
    // An id that is not given becomes an empty text, which `listUsers` takes as no condition.
    const users = listUsers(context, {
      inTeam: body.field('team_id').text(''),
      notInTeam: body.field('not_in_team_id').text(''),
      inChannel: body.field('in_channel_id').text(''),
      notInChannel: body.field('not_in_channel_id').text(''),
    }).filter(
      (user) => isCalled(user, body.field('term').text()) && (isLive(user) || body.field('allow_inactive').flag()),
    );
    return present(context, users.slice(0, body.field('limit').number(100)));
  }),

  route('GET /users/autocomplete', (context): UserAutocomplete => {
    const {state, query} = context;
    const suggest = (filter: Partial<Filter>) =>
      listUsers(context, filter).filter((user) => isLive(user) && isCalled(user, query.text('name')));
    // Each group is cut on its own, so with a limit of 100 an answer with three groups can hold
    // 300 entries.
    const answer = (users: RawUser[]) => present(context, users.slice(0, query.number('limit', 100)));
    const inTeam = query.text('in_team');
    const inChannel = query.text('in_channel');
    if (!inChannel) {
      return {users: answer(suggest({inTeam}))};
    }
    // Agents are removed from `out_of_channel` but not from `users`, so one who is in the channel
    // can appear under both `users` and `agents`.
    const isAgent = ({id}: RawUser) => state.agents.get(id) !== undefined;
    return {
      users: answer(suggest({inChannel})),
      out_of_channel: answer(suggest({inTeam, notInChannel: inChannel}).filter((user) => !isAgent(user))),
      // In a conversation, only agents who take part can be mentioned.
      agents: answer(
        suggest(isConversation(state.channels.require(inChannel)) ? {inChannel} : {inTeam}).filter(isAgent),
      ),
    };
  }),
];

/** By username. Guests see only those with whom they share a channel. */
function listUsers(context: Context, {inTeam, notInTeam, inChannel, notInChannel}: Partial<Filter>): RawUser[] {
  const {state} = context;
  // These calls are made for their checks alone and their results are dropped. They come first, so
  // that an error stops the request before a list is built. Ids that are missing or empty are
  // skipped.
  [inTeam, notInTeam].forEach((id) => id && permittedTeam(context, id));
  [inChannel, notInChannel].forEach((id) => id && readableChannel(context, id));
  // The sort at the end works on the array made by the filters, so the order inside the collection
  // is untouched.
  return (can(context, 'view_members') ? state.users.all() : state.users.pick(knownUserIds(context)))
    .filter(({id}) => !inTeam || isTeamMember(state, inTeam, id))
    .filter(({id}) => !notInTeam || !isTeamMember(state, notInTeam, id))
    .filter(({id}) => !inChannel || state.channelMembers.has(inChannel, id))
    .filter(({id}) => !notInChannel || !state.channelMembers.has(notInChannel, id))
    .sort((a, b) => a.username.localeCompare(b.username));
}

/**
 * The set removes people met in several channels. The asker is among them too, which is why the
 * route for known users takes that id out again.
 */
function knownUserIds({state, me}: Context): Set<string> {
  return new Set(channelsOf(state, me.id).flatMap((channel) => state.channelMembers.keysOf(channel.id)));
}

/**
 * The names go through `matchesTerm`, but an email address must equal the whole term, letter case
 * included.
 */
function isCalled(user: RawUser, term: string): boolean {
  return matchesTerm(term, user.username, user.first_name, user.last_name, user.nickname) || user.email === term;
}

function present({me}: Context, users: RawUser[]): RawUser[] {
  return users.map((user) => presentUser(user, me.id));
}
