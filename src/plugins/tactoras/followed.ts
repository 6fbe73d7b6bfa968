import {createServerStore} from '@/utils/store';

/** The channels whose stored runs are up to date, and kept so by events. */
const followedChannels = createServerStore<ReadonlySet<string>>(new Set());

export function isFollowed(serverUrl: string, channelId: string): boolean {
  return followedChannels.of(serverUrl).get().has(channelId);
}

/** From now on the server's events keep the channel's runs up to date. */
export function markAsFollowed(serverUrl: string, channelId: string): void {
  const store = followedChannels.of(serverUrl);
  store.set(new Set([...store.get(), channelId]));
}

export function unfollow(serverUrl: string, channelId: string): void {
  const store = followedChannels.of(serverUrl);
  store.set(new Set([...store.get()].filter((id) => id !== channelId)));
}

/** Called after events may have been missed. Screens that show runs then fetch them, even if that has failed before. */
export function unfollowAllRuns(serverUrl: string): void {
  followedChannels.of(serverUrl).set(new Set());
}

/** The set is a new one after each change. */
export function useFollowedChannels(serverUrl: string): ReadonlySet<string> {
  return followedChannels.of(serverUrl).useValue();
}
