/*
 * Works out whom a post mentions by comparing its words with the keys that each channel member
 * listens to. The text is first cut into a set of lower-case words without code, so the keys are
 * lowered, too. Members who are mentioned and team members who are outside the channel are found
 * separately.
 */
import type {RawPost} from '@/types/post';
import type {RawUser} from '@/types/user';

import {isConversation, usersIn} from './access';
import {isLive} from './collections';
import type {ChatState} from './state';
import {statusOf} from './status';

/**
 * The fenced form has to come first; otherwise two of its three opening backticks would match as
 * empty inline code.
 */
const CODE = /```[\s\S]*?```|`[^`]*`/g;

/** The members of the post's channel whom it mentions. In a conversation that is everybody but the author. */
export function findMentioned(state: ChatState, post: RawPost): string[] {
  const others = usersIn(state, post.channel_id).filter((user) => user.id !== post.user_id);
  // A system post mentions only the person it added, so one about joining or leaving mentions
  // nobody.
  if (post.type.startsWith('system_')) {
    return others.filter((user) => user.id === post.props.addedUserId).map((user) => user.id);
  }
  const callsEverybody = isConversation(state.channels.require(post.channel_id));
  const words = wordsOf(post.message);
  return others
    .filter(
      (user) => callsEverybody || keysOf(state, user, post.channel_id).some((key) => words.has(key.toLowerCase())),
    )
    .map((user) => user.id);
}

/** The members of the channel's team whom the post names, but who cannot read it. */
export function findOutsiders(state: ChatState, post: RawPost): RawUser[] {
  const channel = state.channels.require(post.channel_id);
  if (isConversation(channel) || post.type.startsWith('system_')) {
    return [];
  }
  // Only the form with @ counts here: 'anna' alone does not name an outsider.
  const words = wordsOf(post.message);
  return state.users
    .all()
    .filter(
      (user) =>
        words.has(`@${user.username}`) &&
        isLive(user) &&
        !user.is_bot &&
        state.teamMembers.has(channel.team_id, user.id) &&
        !state.channelMembers.has(channel.id, user.id),
    );
}

/**
 * Answers from the list that createPost stored; posts that mention nobody have no entry.
 */
export function isMentioned(state: ChatState, post: RawPost, userId: string): boolean {
  return state.mentions.get(post.id)?.includes(userId) ?? false;
}

/** Names may hold dots and dashes, so one that ends a sentence counts with and without them. */
export function wordsOf(message: string): Set<string> {
  const words =
    message
      .replace(CODE, ' ')
      .toLowerCase()
      .match(/@?[\p{L}\p{N}][\p{L}\p{M}\p{N}._-]*/gu) ?? [];
  return new Set(words.flatMap((word) => [word, word.replace(/[._-]+$/, '')]));
}

function keysOf(state: ChatState, user: RawUser, channelId: string): string[] {
  const {mention_keys = '', first_name, channel} = user.notify_props ?? {};
  const ignoring = state.channelMembers.get(channelId, user.id)?.notify_props.ignore_channel_mentions;
  const hearsChannel = ignoring === 'off' || (ignoring !== 'on' && channel === 'true');
  const groups = state.groups.all().filter((group) => group.allow_reference && state.groupLinks.has(group.id, user.id));
  return [
    `@${user.username}`,
    ...mention_keys.split(','),
    ...groups.map((group) => `@${group.name}`),
    ...(first_name === 'true' ? [user.first_name] : []),
    ...(hearsChannel ? ['@channel', '@all'] : []),
    ...(hearsChannel && statusOf(state, user.id).status === 'online' ? ['@here'] : []),
  ];
}
