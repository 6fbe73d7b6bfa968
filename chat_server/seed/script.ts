/*
 * Turns written conversations into posts that seem to have happened earlier. `play` writes the
 * lines of a channel in order, and `write` calls itself for the replies. Read marks are set only
 * after the posts they concern exist.
 */
import {MINUTE} from '@/constants/durations';
import type {RawChannel} from '@/types/channel';
import type {RawPost} from '@/types/post';

import type {Cast} from '../cast';
import {savePreferences} from '../state/preference';
import {acknowledge} from '../state/reaction';
import type {ChatState} from '../state/state';
import {readThread} from '../state/thread';
import {markUnreadFrom, viewChannel} from '../state/unread';
import {NEWCOMER} from './people';

/** One message of a conversation that has already happened. */
export type Line = {
  by: string;
  /** In minutes. */
  ago: number;
  text: string;
  /** The first words of an earlier message. A link to it follows the text. */
  linksTo?: string;
  fields?: Partial<RawPost>;
  file?: {name: string; make: () => Buffer};
  /** Who reacted, by emoji. */
  reactions?: Record<string, string[]>;
  acknowledgedBy?: string[];
  replies?: Line[];
  /** The newcomer has saved it. */
  isSaved?: boolean;
  /** The newcomer has read everything before it, in the channel or in the thread. */
  isFirstUnread?: boolean;
};

/**
 * Everybody in the channel first reads all of it; then the newcomer alone is set back to the first
 * line marked as unread. In the other order, viewing would clear that mark.
 */
export function play(state: ChatState, cast: Cast, channel: RawChannel, lines: Line[]): void {
  const newcomer = cast.user(NEWCOMER);
  const posts = lines.map((line) => write(state, cast, channel, line));
  state.channelMembers.keysOf(channel.id).forEach((userId) => viewChannel(state, channel, userId));
  const firstUnread = posts.find((_, index) => lines[index].isFirstUnread);
  if (firstUnread) {
    markUnreadFrom(state, firstUnread, newcomer.id);
  }
}

function write(state: ChatState, cast: Cast, channel: RawChannel, line: Line, rootId = ''): RawPost {
  const newcomer = cast.user(NEWCOMER);
  const post = state.clock.at(Date.now() - line.ago * MINUTE, () => {
    const file = line.file && cast.addFile(line.file.name, line.file.make(), {user_id: cast.user(line.by).id});
    // The clone keeps posts from sharing objects with the script's constants. `root_id` and
    // `file_ids` come last, so `fields` cannot override them.
    const fields = {...structuredClone(line.fields), root_id: rootId, file_ids: file ? [file.id] : []};
    const written = cast.as(line.by).post(channel.id, line.text + linkTo(state, line.linksTo), fields);
    Object.entries(line.reactions ?? {}).forEach(([emoji, names]) =>
      names.forEach((name) => cast.as(name).react(written.id, emoji)),
    );
    line.acknowledgedBy?.forEach((name) => acknowledge(state, written, cast.user(name).id));
    return written;
  });
  if (line.isSaved) {
    savePreferences(state, newcomer.id, [{category: 'flagged_post', name: post.id, value: 'true'}]);
  }

  const {replies = []} = line;
  const written = replies.map((reply) => write(state, cast, channel, reply, post.id));
  const firstUnread = written.find((_, index) => replies[index].isFirstUnread);
  for (const userId of state.threadMembers.keysOf(post.id)) {
    // For the newcomer the thread counts as read until one millisecond before the first unread
    // reply, for everybody else until now.
    readThread(state, post, userId, firstUnread && userId === newcomer.id ? firstUnread.create_at - 1 : Date.now());
  }
  return post;
}

/**
 * Searches the posts of all channels, but only those written so far. Without a match it adds
 * nothing to the text.
 */
function linkTo(state: ChatState, beginning?: string): string {
  const post = beginning && state.posts.all().find(({message}) => message.startsWith(beginning));
  return post ? ` ${state.config.SiteURL}/vesk/pl/${post.id}` : '';
}
