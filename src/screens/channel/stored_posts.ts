import {BehaviorSubject, combineLatest, map, type Observable, ReplaySubject, share, switchMap, take} from 'rxjs';

import {WINDOW_STEP, whenFirstRowsReady} from '@/components/post_list/first_rows';
import {observePostConfig} from '@/components/post_list/post_config';
import {Preferences} from '@/constants/preference';
import {observeMyChannel} from '@/database/queries/channel';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observePreferenceAsBool} from '@/database/queries/preference';
import {observeScheduledPostCountForChannel} from '@/database/queries/scheduled_post';
import {queryShownPosts} from '@/database/queries/shown_posts';
import type {Database} from '@/database/records/database';
import {emptyFunction} from '@/utils/functions';
import {createHandover} from '@/utils/handover';
import {select} from '@/utils/select';

/** How many posts are read at first. Fewer than `WINDOW_STEP`, because the opening of the channel waits for them. */
const FIRST_WINDOW = 100;

/**
 * How long posts that were read ahead are kept. The list is mounted sooner, also at the start of a slow phone, which
 * draws the whole app in between.
 */
const HELD_MS = 5000;

const begun = createHandover<StoredPosts & {database: Database; channelId: string}>();

type StoredPosts = ReturnType<typeof startReading>;

/** Begins to read what the list of a channel shows first, before that list is mounted. */
export function readPostsAhead(database: Database, channelId: string): void {
  const reading = {database, channelId, ...startReading(database, channelId)};
  begun.set(reading);
  // The list itself reports a failure.
  const subscription = reading.stored$.subscribe({error: emptyFunction});
  setTimeout(() => {
    subscription.unsubscribe();
    begun.removeIf(reading);
  }, HELD_MS);
}

/** Gives the list of a channel its posts, which may have been read ahead. A greater `depth$` shows more of them. */
export function openStoredPosts(database: Database, channelId: string): StoredPosts {
  const reading = begun.get();
  return reading?.database === database && reading.channelId === channelId
    ? reading
    : startReading(database, channelId);
}

function startReading(database: Database, channelId: string) {
  const depth$ = new BehaviorSubject(FIRST_WINDOW);
  const scheduledCount$ = observeIsCRTEnabled(database).pipe(
    switchMap((isCRTEnabled) => observeScheduledPostCountForChannel(database, channelId, isCRTEnabled)),
    share({connector: () => new ReplaySubject(1)}),
  );
  // Waits for the count of scheduled posts, too. The line that shows it would otherwise come later, and move the posts.
  const stored$ = combineLatest([observeStoredPosts(database, channelId, depth$), scheduledCount$]).pipe(
    map(([stored]) => stored),
    share({connector: () => new ReplaySubject(1)}),
  );
  return {depth$, stored$, scheduledCount$};
}

/** What the list of a channel needs to know at its start. */
function observeStoredPosts(database: Database, channelId: string, depths: Observable<number>) {
  const lastViewedAt = select(observeMyChannel(database, channelId), (member) => member?.viewedAt);
  const wasFetched = select(observeMyChannel(database, channelId), (member) => Boolean(member?.lastFetchedAt)).pipe(
    take(1),
  );
  const anchors = lastViewedAt.pipe(
    take(1),
    map((viewedAt) => viewedAt || Date.now()),
  );
  const shown = combineLatest([observeIsCRTEnabled(database), anchors, depths]).pipe(
    switchMap(([isCRTEnabled, anchor, depth]) =>
      queryShownPosts(database, channelId, {anchor, depth, rootsOnly: isCRTEnabled})
        // Emits also for deletions, because they change which posts are combined into one row.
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
  // Includes the config of posts. Otherwise the list would ask for it only after the posts are there, and wait again.
  return combineLatest({shown, lastViewedAt, wasFetched, showJoinLeave, config: observePostConfig(database)});
}
