/*
 * Searches posts and files, across the caller's channels or within one team. Both searches parse
 * the terms, let `candidates` narrow the posts by place, author and day, and only then match
 * words, in the message for posts and in the name for files. Files are reached through the posts
 * that carry them, so the limits on channels and posts hold for them as well. The page is cut
 * last, from the full list of hits.
 */
import type {RawChannel} from '@/types/channel';
import type {FileSearchResults} from '@/types/file';
import type {RawPost} from '@/types/post';

import {pageOf} from '../http/input';
import {type Context, route} from '../http/router';
import {channelsOf, permittedTeam, usersIn} from '../state/access';
import {isLive} from '../state/collections';
import {BURN_ON_READ, postsIn, presentPosts} from '../state/post_view';
import {findWords, parseSearch, passes, type Search} from '../state/search';
import {findUserByName} from '../state/user';

export const searchRoutes = [
  route('POST /posts/search', (context) => searchPosts(context)),
  route('POST /teams/:teamId/posts/search', (context) =>
    searchPosts(context, permittedTeam(context, context.params.teamId).id),
  ),
  route('POST /files/search', (context) => searchFiles(context)),
  route('POST /teams/:teamId/files/search', (context) =>
    searchFiles(context, permittedTeam(context, context.params.teamId).id),
  ),
];

function searchPosts(context: Context, teamId = '') {
  const search = readSearch(context);
  const hits = candidates(context, search, teamId).flatMap((post) => {
    const words = findWords(search, post.message);
    // An empty list of words is truthy, so a post that passed on filters alone is kept; only a
    // missing list drops it.
    return words ? [{post, words}] : [];
  });
  const page = wantedPage(context, hits);
  return {
    ...presentPosts(
      context.state,
      page.map(({post}) => post),
      context.me.id,
    ),
    // A post that was found by a filter alone has null here, not an empty list.
    matches: Object.fromEntries(page.map(({post, words}) => [post.id, words.length > 0 ? words : null])),
  };
}

function searchFiles(context: Context, teamId = ''): FileSearchResults {
  const search = readSearch(context);
  // The name is searched along with a copy that has spaces for underscores: "my_plan.txt" becomes
  // "my_plan.txt my plan.txt", which offers "plan" as a word of its own.
  const hits = candidates(context, search, teamId)
    .flatMap((post) => context.state.files.pick(post.file_ids ?? []))
    .filter(({info}) => passes(search, 'ext', (value) => value.toLowerCase() === info.extension))
    .filter(({info}) => findWords(search, `${info.name} ${info.name.replaceAll('_', ' ')}`));
  const page = wantedPage(context, hits);
  return {order: page.map(({id}) => id), file_infos: Object.fromEntries(page.map(({id, info}) => [id, info]))};
}

function readSearch({body}: Context): Search {
  return parseSearch(body.field('terms').text(), {isAnyEnough: body.field('is_or_search').flag()});
}

/** The posts, newest first, that pass the search's filters of place, author and day. */
function candidates(context: Context, search: Search, teamId: string): RawPost[] {
  const {state, me, body} = context;
  // The offset comes in seconds, while create_at is in milliseconds.
  const offset = body.field('time_zone_offset').number(0) * 1000;
  // Shifting the time before reading the UTC date gives the caller's day: 23:30 with an offset of
  // 3600 falls on the next day. Days written as year, month, day sort as text in order of time,
  // which `before` and `after` below rely on.
  const dayOf = (post: RawPost) => new Date(post.create_at + offset).toISOString().slice(0, 10);
  // Starting from the caller's own channels keeps other people's posts out of both searches; the
  // steps after it only narrow and sort.
  return channelsOf(state, me.id, teamId)
    .filter((channel) => isLive(channel) || body.field('include_deleted_channels').flag())
    .filter((channel) => passes(search, 'in', (name) => isCalled(context, channel, name)))
    .flatMap((channel) => postsIn(state, channel.id, me.id))
    .filter((post) => !post.type.startsWith('system_') && post.type !== BURN_ON_READ)
    .filter((post) => passes(search, 'from', (name) => findUserByName(state, name)?.id === post.user_id))
    .filter((post) => passes(search, 'on', (day) => dayOf(post) === day))
    .filter((post) => passes(search, 'before', (day) => dayOf(post) < day))
    .filter((post) => passes(search, 'after', (day) => dayOf(post) > day))
    .sort((a, b) => b.create_at - a.create_at);
}

/** A conversation is named by its people: "@an" or "@an,binh". */
function isCalled({state, me}: Context, channel: RawChannel, name: string): boolean {
  // Without "@" the name is a channel's id, matched exactly, or its name, where a leading "~" and
  // capitals don't matter: "~Town-Square" finds "town-square".
  if (!name.startsWith('@')) {
    return channel.id === name || channel.name === name.replace(/^~/, '').toLowerCase();
  }
  const wanted = new Set([me.username, ...name.toLowerCase().replaceAll('@', '').split(',')]);
  // A team's channel gets an empty list here, and since `wanted` holds at least the caller, the
  // sizes differ and it can't match.
  const members = channel.team_id ? [] : usersIn(state, channel.id);
  return members.length === wanted.size && members.every((user) => wanted.has(user.username));
}

function wantedPage<T>({body}: Context, hits: T[]): T[] {
  return pageOf(hits, body.field('page').number(0), body.field('per_page').number(0));
}
