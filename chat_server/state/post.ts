/*
 * Creates, edits and deletes posts and tells the channel about it. Creation fills in the defaults,
 * stores the post, records mentions, files and unread counts, updates the thread and only then
 * sends events. Each announcement is rendered per viewer by presentPost, so the state has to be up
 * to date before it goes out. Stored posts are changed in place, while ephemeral ones are sent and
 * never saved.
 */
import type {PostProps, RawPost} from '@/types/post';
import type {RawUser} from '@/types/user';

import {toJson} from '../http/json';
import {writableChannel} from './access';
import {type EventName, publish} from './events';
import {newId} from './ids';
import {findMentioned, findOutsiders} from './mention';
import {BURN_ON_READ, presentPost, repliesTo} from './post_view';
import type {ChatState} from './state';
import {announceThread, noteReply} from './thread';
import {countPost} from './unread';

type NewPost = Partial<RawPost> & Pick<RawPost, 'channel_id' | 'user_id'>;

/** Stores a post and tells its channel. The caller checks whether the author may write there. */
export function createPost(state: ChatState, fields: NewPost): RawPost {
  const channel = state.channels.require(fields.channel_id);
  const post = state.posts.save(completePost(state, fields));
  if (post.type === BURN_ON_READ) {
    // An expire_at that came with the post is kept. Otherwise, a post created at 1000000 with a
    // maximum of 60 seconds expires at 1060000.
    post.props.expire_at ??= post.create_at + Number(state.config.BurnOnReadMaximumTimeToLiveSeconds) * 1000;
  }
  const mentioned = findMentioned(state, post);
  if (mentioned.length) {
    state.mentions.set(post.id, mentioned);
  }
  state.postsInChannel.insert(channel.id, post);
  attachFiles(state, post);
  countPost(state, channel, post);

  // Without a stored root, both this step and the thread event below are skipped.
  const root = state.posts.get(post.root_id);
  if (root) {
    state.repliesInThread.insert(root.id, post);
    // A post may come with an older create_at, which must not move the root's time back.
    root.update_at = Math.max(root.update_at, post.create_at);
    noteReply(state, root, post);
  }
  // The reply is in its thread by now, so the reply_count that presentPost works out includes it.
  announcePost(state, 'posted', post, {
    channel_display_name: channel.display_name,
    channel_name: channel.name,
    channel_type: channel.type,
    team_id: channel.team_id,
    sender_name: `@${state.users.get(post.user_id)?.username}`,
    mentions: toJson(mentioned),
  });
  if (root) {
    announceThread(state, root);
  }
  offerToAdd(state, post, findOutsiders(state, post));
  return post;
}

/** Tells the author who was mentioned but is not in the channel, and offers to add them. */
function offerToAdd(state: ChatState, {id, channel_id, root_id, user_id}: RawPost, outsiders: RawUser[]): void {
  if (outsiders.length) {
    const add_channel_member = {
      post_id: id,
      not_in_channel_user_ids: outsiders.map((user) => user.id),
      not_in_channel_usernames: outsiders.map((user) => user.username),
      not_in_groups_usernames: [],
    };
    const names = outsiders.map((user) => `@${user.username}`).join(', ');
    const message = `${names} did not get notified by this mention because they are not in the channel.`;
    // The user_id is the author's, so the hint reaches the author and nobody else.
    sendEphemeralPost(state, {channel_id, root_id, user_id, message, props: {add_channel_member}});
  }
}

export function createSystemPost(
  state: ChatState,
  actor: RawUser,
  channelId: string,
  {type, message, props}: {type: `system_${string}`; message: string; props?: PostProps},
): RawPost {
  return createPost(state, {
    channel_id: channelId,
    user_id: actor.id,
    type,
    message,
    props: {username: actor.username, ...props},
  });
}

/** Shown to one user and stored nowhere. */
export function sendEphemeralPost(state: ChatState, fields: NewPost): void {
  const post = completePost(state, {type: 'system_ephemeral', ...fields});
  // Both ids are given, but isMeantFor looks at user_id first, so the rest of the channel does not
  // get it.
  publish(state, 'ephemeral_message', {post: toJson(post)}, {user_id: post.user_id, channel_id: post.channel_id});
}

export function updatePost(state: ChatState, post: RawPost, changes: Partial<RawPost>): RawPost {
  const now = state.clock.now();
  const {message = post.message, file_ids = post.file_ids} = changes;
  // Pinning, for example, changes update_at but not edit_at. The file ids are compared as joined
  // text, so a new order counts as an edit.
  const isEdit = message !== post.message || String(file_ids) !== String(post.file_ids);
  Object.assign(post, changes, {update_at: now, edit_at: isEdit ? now : post.edit_at});
  attachFiles(state, post);
  announcePost(state, 'post_edited', post);
  return post;
}

/** Deletes a post, and a root post's replies with it. The event shows the post as it was, with its reply count. */
export function deletePost(state: ChatState, post: RawPost): void {
  // Has to come first: once delete_at is set, presentPost blanks the message and repliesTo leaves
  // the replies out.
  announcePost(state, 'post_deleted', post);
  const now = state.clock.now();
  for (const gone of [post, ...repliesTo(state, post.id)]) {
    Object.assign(gone, {delete_at: now, update_at: now});
  }
  const root = state.posts.get(post.root_id);
  if (root) {
    root.update_at = now;
  }
}

export function announceTyping(state: ChatState, userId: string, channelId: string, rootId = ''): void {
  // Called for its check alone; the result is dropped.
  writableChannel({state, me: state.users.require(userId)}, channelId, 'create_post');
  publish(state, 'typing', {user_id: userId, parent_id: rootId}, {channel_id: channelId, omitUserId: userId});
}

function completePost(state: ChatState, fields: NewPost): RawPost {
  // Zero counts as missing, too, and gives the current time. The update_at below is never earlier
  // than this: 50 with a create_at of 80 becomes 80.
  const createAt = fields.create_at || state.clock.now();
  return {
    root_id: '',
    type: '',
    message: '',
    edit_at: 0,
    delete_at: 0,
    is_pinned: false,
    props: {},
    file_ids: [],
    hashtags: '',
    original_id: '',
    pending_post_id: '',
    ...fields,
    id: fields.id || newId(),
    create_at: createAt,
    update_at: Math.max(fields.update_at ?? 0, createAt),
  };
}

function attachFiles(state: ChatState, post: RawPost): void {
  // Changes the stored file records, so that each file knows the post and channel it belongs to.
  for (const {info} of state.files.pick(post.file_ids ?? [])) {
    Object.assign(info, {post_id: post.id, channel_id: post.channel_id});
  }
}

function announcePost(state: ChatState, name: EventName, post: RawPost, more = {}): void {
  // A function, because viewers differ: an unopened burn-on-read post has its text for the author
  // but not for others.
  const data = (viewerId: string) => ({...more, post: toJson(presentPost(state, post, viewerId))});
  publish(state, name, data, {channel_id: post.channel_id});
}
