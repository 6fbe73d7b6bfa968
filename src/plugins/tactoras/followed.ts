import {createServerStore} from '@/utils/store';

/** The channels whose stored runs are up to date, and kept so by events. */
const followedChannels = createServerStore<ReadonlySet<string>>(new Set());

export function isFollowed(serverUrl: string, channelId: string): boolean {
  return followedChannels.of(serverUrl).get().has(channelId);
}

/**
 * Call this before the channel's runs are fetched, and the function that it gives once they are stored: from then on
 * the server's events keep them up to date. After a gap in the events that function does nothing, as the answer may be
 * older than the gap.
 */
export function beginToFollow(serverUrl: string, channelId: string): () => void {
  const store = followedChannels.of(serverUrl);
  const followed = store.get();
  return () => {
    if (store.get() === followed) {
      store.set(new Set([...followed, channelId]));
    }
  };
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
