import {BehaviorSubject} from 'rxjs';

import type {RawChannel} from '@/types/channel';

/** A page may hold nothing to offer and still have more behind it. */
export type ChannelPage = {channels: RawChannel[]; hasMore: boolean};

type Loaded = {channels: RawChannel[]; isLoading: boolean; hasFailed?: boolean};

/** More than a tall screen holds: only a list that can be scrolled asks for the rest. */
const ENOUGH_CHANNELS = 30;

/** The channels of one type, as far as they have been loaded. A page that did not come is asked for again. */
export function channelPages(fetchPage: (page: number) => Promise<ChannelPage | undefined>) {
  const state = new BehaviorSubject<Loaded>({channels: [], isLoading: false});
  let nextPage = 0;
  let hasMore = true;

  async function loadMore() {
    if (state.value.isLoading) {
      return;
    }
    // A channel that is created meanwhile pushes another one from its page onto the next.
    const byId = new Map(state.value.channels.map((channel) => [channel.id, channel]));
    const wanted = Math.max(byId.size + 1, ENOUGH_CHANNELS);
    while (hasMore && byId.size < wanted) {
      state.next({channels: [...byId.values()], isLoading: true});
      const page = await fetchPage(nextPage);
      if (!page) {
        state.next({...state.value, isLoading: false, hasFailed: true});
        return;
      }
      nextPage++;
      hasMore = page.hasMore;
      page.channels.forEach((channel) => byId.set(channel.id, channel));
    }
    state.next({channels: [...byId.values()], isLoading: false});
  }

  return {state, loadMore};
}
