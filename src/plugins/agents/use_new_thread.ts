import {useMemo} from 'react';
import {firstValueFrom, map, type Observable, of, switchMap, takeWhile} from 'rxjs';

import {retryFailedPost} from '@/actions/remote/post_create';
import type {NewThread} from '@/components/composer/send/send_message';
import {QX_TABLES} from '@/constants/database';
import {SECOND} from '@/constants/durations';
import {POST_TIME_TO_FAIL} from '@/constants/post';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observePost} from '@/database/queries/post';
import {anyOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {isPostFailed, isPostPendingOrFailed} from '@/utils/post';
import {createStore} from '@/utils/store';
import {waitForValue} from '@/utils/wait_for_value';

/** A conversation that begins with the first message sent here. The message shows at once, before the server has it. */
export function useNewThread(): [rootPost: PostModel | undefined, newThread: NewThread] {
  const {serverUrl, database} = useServer();
  const {root, newThread} = useMemo(() => {
    const firstId = createStore('');
    const root = firstId.observe().pipe(switchMap((id) => observeFirstPost(database, id)));

    async function findId(): Promise<string | undefined> {
      if (!firstId.get()) {
        return '';
      }
      // A message is stored a moment after it has left the composer.
      await waitForValue(root, Boolean, SECOND);
      const first = await firstValueFrom(root);
      if (first && isPostFailed(first)) {
        await retryFailedPost(serverUrl, first);
      }
      await waitForValue(
        root,
        (post) => !post || !isPostPendingOrFailed(post) || isPostFailed(post),
        POST_TIME_TO_FAIL,
      );
      const begun = await firstValueFrom(root);
      return begun && isPostPendingOrFailed(begun) ? undefined : (begun?.id ?? '');
    }
    return {root, newThread: {findId, onBegin: firstId.set}};
  }, [serverUrl, database]);
  return [useObserved(() => root, [root]), newThread];
}

/** The local copy of a message, and then the server's post that replaces it. */
function observeFirstPost(database: Database, id: string): Observable<PostModel | undefined> {
  if (!id) {
    return of(undefined);
  }
  const found = database
    .table(QX_TABLES.SERVER.POST)
    .where(anyOf({id}, {pendingPostId: id}))
    .observeFirst();
  return found.pipe(
    // The next change of the post clears `pendingPostId`, so from then on the post is followed by its id.
    takeWhile((post) => !post || isPostPendingOrFailed(post), true),
    switchMap((post) => (post && !isPostPendingOrFailed(post) ? observePost(database, post.id) : of(post))),
    map((post) => (post?.deleteAt === 0 ? post : undefined)),
  );
}
