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

import {QX_TABLES} from '@/constants/database';
import type {PostModel} from '@/database/models/post';
import {observeFilesForPost} from '@/database/queries/file';
import {observeMentioned} from '@/database/queries/mention';
import {observePostAuthor} from '@/database/queries/post';
import {observeReactionRights, observeReactionsForPost} from '@/database/queries/reaction';
import {observeSavedPostsByIds} from '@/database/queries/saved_post';
import {observeLoadedThread} from '@/database/queries/shown_posts';
import {observeThreadById} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {findMatches} from '@/utils/characters';
import {startDetached} from '@/utils/detached';
import {metadataOf} from '@/utils/post';
import {type PostListItem, preparePostList} from '@/utils/post_rows';

import {embedsOf} from './content/embeds';
import {observeQuoted, readQuote} from './content/quote';
import {observeActivity} from './system/combined_user_activity';
import {keyExtractor} from './use_post_rows';

/** Enough rows to include the post for which a permalink opens the list. */
export const INITIAL_BATCH_TO_RENDER = 12;
const MENTION = /@([\w.-]+)/g;
const MENTIONS_A_POST = 3;
/** Far more than there are first rows, because many posts about people who come and go share one row. */
const POSTS_OF_FIRST_ROWS = 100;
/** The list grows by this many stored posts at a time, since a channel can hold 100,000. */
export const WINDOW_STEP = 300;

/**
 * Holds a list back until everything that its new first rows show has been read from the database. Otherwise each row
 * would be drawn again, and the list would jump, as authors, files, reactions and replies come in; and a post that was
 * just sent would lose its files for a moment. What the later rows show is read ahead without waiting for it.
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
          const first = firstRowsOf(postsOf(shown));
          return observeReady(
            database,
            first.filter((row) => !ready.has(keyExtractor(row))),
          ).pipe(
            map(() => shown),
            distinctUntilChanged(),
            tap(() => {
              ready = new Set(first.map(keyExtractor));
              startDetached(readPartsAhead(database, postsOf(shown).slice(-WINDOW_STEP)), 'Reading what posts show');
            }),
          );
        }),
      );
    });
}

/** Reads the records that each of these posts will ask for when it is drawn. */
async function readPartsAhead(database: Database, posts: PostModel[]) {
  const ids = posts.map(({id}) => id);
  const {FILE, POSTS_IN_THREAD, REACTION, THREAD} = QX_TABLES.SERVER;
  await Promise.all([
    database.table(FILE).readAhead('postId', ids),
    database.table(POSTS_IN_THREAD).readAhead('rootId', ids),
    database.table(REACTION).readAhead('postId', ids),
    database.table(THREAD).readAhead('id', ids),
  ]);
}

/** The rows that the list draws first, even if many posts about people who came and went lie between them. */
function firstRowsOf(posts: PostModel[]): PostListItem[] {
  return preparePostList(posts.slice(0, POSTS_OF_FIRST_ROWS), {showJoinLeave: true}).slice(0, INITIAL_BATCH_TO_RENDER);
}

function observeReady(database: Database, rows: PostListItem[]): Observable<unknown> {
  const posts = rows.flatMap((row) => (row.type === 'post' ? [row.value.currentPost] : []));
  const parts = [
    ...posts.flatMap((post) => observeParts(database, post)),
    ...posts
      .slice(0, 1)
      .flatMap(({channelId}) => [observeReactionRights(database, channelId), observeSavedPostsByIds(database)]),
    ...rows.flatMap((row) => (row.type === 'user-activity' ? [observeActivity(database, row.value)] : [])),
  ];
  return parts.length > 0 ? combineLatest(parts) : of(true);
}

function observeParts(database: Database, post: PostModel): Observable<unknown>[] {
  const {id, message} = post;
  const [embed] = embedsOf(metadataOf(post));
  const quote = embed?.type === 'permalink' ? readQuote(embed.data) : undefined;
  const mentions = findMatches(`${message} ${quote?.message ?? ''}`, MENTION).slice(0, MENTIONS_A_POST);
  return [
    observePostAuthor(database, post),
    observeLoadedThread(database, post),
    observeFilesForPost(database, id),
    observeReactionsForPost(database, id),
    observeThreadById(database, id),
    ...Object.values(quote ? observeQuoted(database, quote) : {}),
    ...mentions.map(([, name]) => observeMentioned(database, name)),
  ];
}
