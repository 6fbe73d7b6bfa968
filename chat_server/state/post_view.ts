/*
 * Turns stored posts into what one viewer may see, without changing the stored ones. Each post
 * gets its reply count and, unless it is deleted or hidden from this viewer, metadata collected
 * from the files, reactions, emojis and links in the state. Burn-on-read posts depend on two
 * deadlines, one for everybody and one for each reader, which decide both whether a post is listed
 * and whether its content is shown.
 */
import type {PostEmbed, PostList, PostMetadata, RawPost} from '@/types/post';
import type {RawUser} from '@/types/user';

import {canRead} from './access';
import {isLive} from './collections';
import type {ChatState} from './state';
import {presentUser} from './user';
import {imagesOf, linkEmbedsOf} from './web';

export const BURN_ON_READ = 'burn_on_read';

/** A stored post as this user gets it: with its files, reactions and previews. */
export function presentPost(state: ChatState, post: RawPost, viewerId: string): RawPost {
  // A reply carries the count of its whole thread, because its root is looked up instead.
  const shown = {...post, reply_count: repliesTo(state, post.root_id || post.id).length};
  // The post itself still goes out, so that clients can show a placeholder, but nothing of its
  // content does.
  if (!isLive(post) || isUnrevealed(state, post, viewerId)) {
    return {...shown, message: '', file_ids: [], metadata: {}};
  }
  return {...shown, metadata: {...metadataOf(state, post, viewerId), ...burnFields(state, post, viewerId)}};
}

/** Root posts say how their thread stands only if the client asks for collapsed threads. */
export function presentPosts(state: ChatState, posts: RawPost[], viewerId: string, isCollapsed = false): PostList {
  const present = (post: RawPost) => ({
    ...presentPost(state, post, viewerId),
    ...(isCollapsed && !post.root_id && threadFields(state, post, viewerId)),
  });
  return {
    order: posts.map((post) => post.id),
    posts: Object.fromEntries(posts.map((post) => [post.id, present(post)])),
    prev_post_id: '',
    next_post_id: '',
  };
}

/** What a user can see of a channel, newest first. */
export function postsIn(state: ChatState, channelId: string, viewerId: string): RawPost[] {
  // The filter makes a new array, so reversing it leaves the stored order alone.
  return state.postsInChannel
    .of(channelId)
    .filter((post) => isLive(post) && !isBurnt(state, post, viewerId))
    .reverse();
}

/** Oldest first. */
export function repliesTo(state: ChatState, rootId: string): RawPost[] {
  return state.repliesInThread.of(rootId).filter(isLive);
}

export function participantsOf(state: ChatState, replies: RawPost[], viewerId: string): RawUser[] {
  // The set makes somebody with three replies appear once.
  return state.users.pick(new Set(replies.map((reply) => reply.user_id))).map((user) => presentUser(user, viewerId));
}

export function isBurnt(state: ChatState, post: RawPost, viewerId: string): boolean {
  // Whichever deadline passes first counts. A missing one is NaN or undefined, both falsy, and
  // never burns the post.
  return (
    post.type === BURN_ON_READ &&
    [Number(post.props.expire_at), state.burnTimes.get(post.id, viewerId)].some((time) => time && time <= Date.now())
  );
}

function isUnrevealed(state: ChatState, post: RawPost, viewerId: string): boolean {
  // A burn time for this viewer is the sign that they have opened the post; the author needs none.
  const isOpen = post.user_id === viewerId || state.burnTimes.has(post.id, viewerId);
  return post.type === BURN_ON_READ && (!isOpen || isBurnt(state, post, viewerId));
}

function threadFields(state: ChatState, root: RawPost, viewerId: string): Partial<RawPost> {
  const replies = repliesTo(state, root.id);
  return {
    last_reply_at: replies.at(-1)?.create_at ?? 0,
    participants: replies.length ? participantsOf(state, replies, viewerId) : null,
    is_following: state.threadMembers.get(root.id, viewerId)?.isFollowing,
  };
}

function metadataOf(state: ChatState, post: RawPost, viewerId: string): PostMetadata {
  const reactions = state.reactions.valuesOf(post.id);
  const usesEmoji = (name: string) =>
    post.message.includes(`:${name}:`) || reactions.some((reaction) => reaction.emoji_name === name);
  const lists = {
    acknowledgements: state.acknowledgements.valuesOf(post.id),
    embeds: embedsOf(state, post, viewerId),
    emojis: state.emojis.all().filter(({name}) => usesEmoji(name)),
    files: state.files.pick(post.file_ids ?? []).map((file) => file.info),
    reactions,
  };
  const images = imagesOf(state, post, lists.embeds);
  // Empty lists are left out, so they do not replace what the post's own metadata holds under the
  // same name.
  const filled = Object.entries(lists).filter(([, list]) => list.length);
  return {...post.metadata, ...Object.fromEntries(filled), ...(images && {images})};
}

function embedsOf(state: ChatState, post: RawPost, viewerId: string): PostEmbed[] {
  if (Array.isArray(post.props.attachments)) {
    return [{type: 'message_attachment'}];
  }
  // Only the first link to a post counts, and 26 characters is the length that newId gives.
  const linked = state.posts.get(/\/pl\/([a-z0-9]{26})/.exec(post.message)?.[1] ?? '');
  // Links to unknown, deleted or burn-on-read posts are treated like any other link, so nothing of
  // the post is quoted.
  if (!linked || !isLive(linked) || linked.type === BURN_ON_READ) {
    return linkEmbedsOf(state, post.message);
  }
  const channel = state.channels.require(linked.channel_id);
  const files = state.files.pick(linked.file_ids ?? []).map((file) => file.info);
  // The quoted post gets link previews only, never a quote of its own; otherwise two posts that
  // link to each other would recurse without end.
  const data = {
    post_id: linked.id,
    post: {...linked, metadata: {files, embeds: linkEmbedsOf(state, linked.message)}},
    team_name: state.teams.get(channel.team_id)?.name ?? '',
    channel_id: channel.id,
    channel_type: channel.type,
    channel_display_name: channel.display_name,
  };
  // A viewer who cannot read the channel gets no embed at all, not even a plain preview.
  return canRead({state, me: state.users.require(viewerId)}, channel) ? [{type: 'permalink', data}] : [];
}

function burnFields(state: ChatState, post: RawPost, viewerId: string): PostMetadata {
  if (post.type !== BURN_ON_READ) {
    return {};
  }
  // The author may have a burn time as well, but does not count as a recipient. Only the author
  // learns who has opened the post.
  const readers = state.burnTimes.keysOf(post.id).filter((id) => id !== post.user_id);
  return {expire_at: state.burnTimes.get(post.id, viewerId), ...(viewerId === post.user_id && {recipients: readers})};
}
