import {
  combineLatest,
  defer,
  distinctUntilChanged,
  map,
  type MonoTypeOperatorFunction,
  type Observable,
  of,
  switchMap,
  tap,
} from 'rxjs';

import type {PostModel} from '@/database/models/post';
import {observeFilesForPost} from '@/database/queries/file';
import {observeMentioned} from '@/database/queries/mentioned';
import {observePostAuthor} from '@/database/queries/post';
import {observeReactionRights, observeReactionsForPost} from '@/database/queries/reaction';
import {observeSavedPostsByIds} from '@/database/queries/saved_post';
import {observeHasReplies} from '@/database/queries/shown_posts';
import {observeThreadById} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {findMatches} from '@/utils/characters';

import {INITIAL_BATCH_TO_RENDER} from './use_list_metrics';

const MENTION = /@([\w.-]+)/g;
const MENTIONS_A_POST = 3;

/**
 * Holds a list back until all has been read that its first rows show, as far as they are new. Those rows then find it at
 * hand; else each would be drawn again and the list would jump, as authors, files, reactions, names and replies come in,
 * and a sent post would lose its files for a moment.
 */
export function whenFirstRowsReady<Shown>(
  database: Database,
  postsOf: (shown: Shown) => PostModel[],
): MonoTypeOperatorFunction<Shown> {
  return (source) =>
    defer(() => {
      let ready = new Set<string>();
      return source.pipe(
        switchMap((shown) => {
          const first = postsOf(shown).slice(0, INITIAL_BATCH_TO_RENDER);
          return observeReady(
            database,
            first.filter(({id}) => !ready.has(id)),
          ).pipe(
            map(() => shown),
            distinctUntilChanged(),
            tap(() => {
              ready = new Set(first.map(({id}) => id));
            }),
          );
        }),
      );
    });
}

function observeReady(database: Database, posts: PostModel[]): Observable<unknown> {
  const parts = posts.flatMap((post) => observeParts(database, post));
  return parts.length > 0
    ? combineLatest([...parts, observeReactionRights(database, posts[0].channelId), observeSavedPostsByIds(database)])
    : of(true);
}

function observeParts(database: Database, post: PostModel): Observable<unknown>[] {
  const {id, message} = post;
  const mentions = findMatches(message, MENTION).slice(0, MENTIONS_A_POST);
  return [
    observePostAuthor(database, post),
    observeHasReplies(database, post),
    observeFilesForPost(database, id),
    observeReactionsForPost(database, id),
    observeThreadById(database, id),
    ...mentions.map(([, name]) => observeMentioned(database, name)),
  ];
}
