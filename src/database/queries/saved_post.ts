// A post that was just unsaved counts as not saved for a while, even when a late answer stores its preference again.
import {combineLatest, distinctUntilChanged, map, type Observable, of} from 'rxjs';

import {getServerUrlForDatabase} from '@/database/manager/open_databases';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {EphemeralStore} from '@/utils/ephemeral_store';

import {querySavedPostsPreferences} from './preference';

export function observePostSaved(
  database: Database,
  postId: string,
  serverUrl = getServerUrlForDatabase(database),
): Observable<boolean> {
  return combineLatest([
    querySavedPostsPreferences(database, postId).observeFirst(),
    serverUrl ? EphemeralStore.observeRecentlyUnsavedSavedPost(serverUrl, postId) : of(false),
  ]).pipe(
    map(([preference, isJustUnsaved]) => preference?.value === 'true' && !isJustUnsaved),
    distinctUntilChanged(),
  );
}

/** Which of the given posts are saved; without ids, all saved posts. */
export function observeSavedPostsByIds(
  database: Database,
  postIds?: readonly string[],
  serverUrl = getServerUrlForDatabase(database),
): Observable<Set<string>> {
  const saved = querySavedPostsPreferences(database).where(postIds ? {name: oneOf(postIds)} : {});
  return combineLatest([
    saved.observe(['name']),
    serverUrl ? EphemeralStore.observeRecentlyUnsavedSavedPosts(serverUrl) : of(new Set<string>()),
  ]).pipe(map(([rows, justUnsaved]) => new Set(rows.map(({name}) => name).filter((id) => !justUnsaved.has(id)))));
}
