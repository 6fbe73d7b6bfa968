// Knows the open composers that were empty at first: what is written in them is a new draft.

import type {DraftPlace} from '@/actions/local/draft_change';
import {createServerStore} from '@/utils/store';

const begun = createServerStore<readonly DraftPlace[]>([]);

/** Notes that a new draft is being written. Gives a function to call when its composer closes. */
export function beginWriting(place: DraftPlace): () => void {
  const places = begun.of(place.serverUrl);
  places.set([...places.get(), place]);
  return () => places.set(places.get().filter((other) => other !== place));
}

/** The channel list counts these drafts only once they are left. It would otherwise move while the user types. */
export const observeBegunDrafts = (serverUrl: string) => begun.of(serverUrl).observe();

export function isBegun({channelId, rootId}: Omit<DraftPlace, 'serverUrl'>, places: readonly DraftPlace[]): boolean {
  return places.some((place) => place.channelId === channelId && place.rootId === rootId);
}
