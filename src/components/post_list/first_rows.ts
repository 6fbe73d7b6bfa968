import {combineLatest, distinctUntilChanged, map, type Observable, of, switchMap, take} from 'rxjs';

import type {PostModel} from '@/database/models/post';
import {observeFilesForPost} from '@/database/queries/file';
import {observeMentioned} from '@/database/queries/mentioned';
import {observeReactionRights, observeReactionsForPost} from '@/database/queries/reaction';
import {observeThreadById} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {findMatches} from '@/utils/characters';

import {INITIAL_BATCH_TO_RENDER} from './use_list_metrics';

const MENTION = /@([\w.-]+)/g;
const MENTIONS_A_POST = 3;

/**
 * Speaks once, when all has been read that decides the height of the first rows. Those rows then find it at hand;
 * else a list would jump after its first drawing, as files, reactions, names and replies come in.
 */
export function observeFirstRowsReady(database: Database, posts$: Observable<PostModel[]>): Observable<boolean> {
  return posts$.pipe(
    take(1),
    switchMap((posts) => {
      const parts = posts.slice(0, INITIAL_BATCH_TO_RENDER).flatMap((post) => observeParts(database, post));
      return posts.length > 0 ? combineLatest([...parts, observeReactionRights(database, posts[0].channelId)]) : of([]);
    }),
    map(() => true),
    distinctUntilChanged(),
  );
}

function observeParts(database: Database, {id, message}: PostModel): Observable<unknown>[] {
  const mentions = findMatches(message, MENTION).slice(0, MENTIONS_A_POST);
  return [
    observeFilesForPost(database, id),
    observeReactionsForPost(database, id),
    observeThreadById(database, id),
    ...mentions.map(([, name]) => observeMentioned(database, name)),
  ];
}
