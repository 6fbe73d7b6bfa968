// A channel may be fetched between the writing of a post and its event. Its unread counts then include the post.

import type {RawChannel} from '@/types/channel';
import type {RawPost} from '@/types/post';
import {perServer} from '@/utils/per_server';
import {isToCome, serverNow} from '@/utils/server_time';

/** For each channel, the time of the latest post that its fetched unread counts include. */
const countedUpTo = perServer(() => new Map<string, number>());

/** Call this before fetched counts are stored. */
export function noteCounted(serverUrl: string, channels: readonly RawChannel[]): void {
  channels.forEach(({id, last_post_at}) => {
    const time = isToCome(serverUrl, last_post_at) ? serverNow(serverUrl) : last_post_at;
    countedUpTo.get(serverUrl).set(id, time);
  });
}

/** Call this when an event has replaced the fetched counts. From then on, the posts of all events count. */
export function forgetCounted(serverUrl: string, channelIds: readonly string[]): void {
  channelIds.forEach((id) => countedUpTo.get(serverUrl).delete(id));
}

export function wasCountedWithChannel(serverUrl: string, {channel_id, create_at}: RawPost): boolean {
  return create_at <= (countedUpTo.get(serverUrl).get(channel_id) ?? -1);
}
