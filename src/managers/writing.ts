// Keeps track of what the user has begun to write in an open composer.

import {firstValueFrom, switchMap, timer} from 'rxjs';

import type {DraftPlace} from '@/actions/local/draft_change';
import {createServerStore, createStore} from '@/utils/store';

/** Who pauses for so long can be shown something else. */
const REST_MS = 2000;

const begun = createServerStore<readonly DraftPlace[]>([]);

/** Gives a function that ends this when the composer closes. */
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

const lastTypedAt = createStore(0);

/**
 * Called with each change in a composer or a search, and with no text once a command was sent: its answer may open a
 * dialog.
 */
export function noteTyped(text: string): void {
  lastTypedAt.set(text ? Date.now() : 0);
}

/**
 * For a dialog or alert that opens by itself: in the middle of a sentence it would swallow the rest. Not for one that tells
 * why the page closes: there it keeps the rest out of the next conversation.
 */
export async function whenTypingRests(): Promise<void> {
  const msLeft = () => lastTypedAt.get() + REST_MS - Date.now();
  if (msLeft() > 0) {
    await firstValueFrom(lastTypedAt.observe().pipe(switchMap(() => timer(Math.max(0, msLeft())))));
  }
}
