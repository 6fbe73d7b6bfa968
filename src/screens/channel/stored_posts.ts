import {BehaviorSubject, combineLatest, map, type Observable, ReplaySubject, share, switchMap, take} from 'rxjs';

import {WINDOW_STEP, whenFirstRowsReady} from '@/components/post_list/first_rows';
import {observePostConfig} from '@/components/post_list/post_config';
import {Preferences} from '@/constants/preference';
import {observeMyChannel} from '@/database/queries/channel';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observePreferenceAsBool} from '@/database/queries/preference';
import {queryShownPosts} from '@/database/queries/shown_posts';
import type {Database} from '@/database/records/database';
import {emptyFunction} from '@/utils/functions';
import {oneSlot} from '@/utils/one_slot';
import {select} from '@/utils/select';

/** Fewer than `WINDOW_STEP` for the opening, which waits for them. */
const FIRST_WINDOW = 100;

/** Longer than a slow phone takes from the press to the list. */
const HELD_MS = 1000;

const begun = oneSlot<StoredPosts & {database: Database; channelId: string}>();

type StoredPosts = ReturnType<typeof startReading>;

/** Begins to read what the list of a channel shows first, so that it finds it at hand or on its way. */
export function readPostsAhead(database: Database, channelId: string): void {
  const reading = {database, channelId, ...startReading(database, channelId)};
  begun.set(reading);
  // Of a failure the list will tell.
  const subscription = reading.stored$.subscribe({error: emptyFunction});
  setTimeout(() => {
    subscription.unsubscribe();
    begun.removeIf(reading);
  }, HELD_MS);
}

/** For the list of a channel, which has it show more posts by a greater `depth$`. */
export function openStoredPosts(database: Database, channelId: string): StoredPosts {
  const reading = begun.get();
  return reading?.database === database && reading.channelId === channelId
    ? reading
    : startReading(database, channelId);
}

function startReading(database: Database, channelId: string) {
  const depth$ = new BehaviorSubject(FIRST_WINDOW);
  const stored$ = observeStoredPosts(database, channelId, depth$);
  return {depth$, stored$: stored$.pipe(share({connector: () => new ReplaySubject(1)}))};
}

/** What the list of a channel needs to know at its start. */
function observeStoredPosts(database: Database, channelId: string, depths: Observable<number>) {
  const lastViewedAt = select(observeMyChannel(database, channelId), (member) => member?.viewedAt);
  const anchors = lastViewedAt.pipe(
    take(1),
    map((viewedAt) => viewedAt || Date.now()),
  );
  const shown = combineLatest([observeIsCRTEnabled(database), anchors, depths]).pipe(
    switchMap(([isCRTEnabled, anchor, depth]) =>
      queryShownPosts(database, channelId, {anchor, depth, rootsOnly: isCRTEnabled})
        // A deletion changes which rows fold together.
        .observe(['deleteAt'])
        .pipe(
          map((posts) => {
            const isFull = posts.filter(({createAt}) => createAt <= anchor).length >= depth;
            return {posts, isCRTEnabled, nextDepth: isFull ? depth + WINDOW_STEP : undefined};
          }),
        ),
    ),
    whenFirstRowsReady(database, ({posts}) => posts),
  );
  const {CATEGORIES, ADVANCED_FILTER_JOIN_LEAVE} = Preferences;
  const showJoinLeave = observePreferenceAsBool(
    database,
    CATEGORIES.ADVANCED_SETTINGS,
    ADVANCED_FILTER_JOIN_LEAVE,
    true,
  );
  // The list would ask for the config only when the posts are there, and then wait a second time.
  return combineLatest({shown, lastViewedAt, showJoinLeave, config: observePostConfig(database)});
}
