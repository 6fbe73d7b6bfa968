import {combineLatest, distinctUntilChanged, map, type Observable} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import type {PostModel} from '@/database/models/post';
import {queryUsersByUsername} from '@/database/queries/user';
import {above} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

/**
 * Whether somebody has called the agent to the thread, on whatever device. That is so when the agent has answered there
 * since the reminder, although nobody has mentioned it.
 */
export function observeIsLoopedIn(database: Database, reminder: PostModel, username: string): Observable<boolean> {
  const {rootId, createAt} = reminder;
  const later = database.table(QX_TABLES.SERVER.POST).where({rootId, createAt: above(createAt), deleteAt: 0});
  return combineLatest([later.sortBy('createAt').observe(), queryUsersByUsername(database, [username]).observe()]).pipe(
    map(([posts, [agent]]) => {
      const isAnswer = ({userId}: PostModel) => userId === agent?.id;
      const next = posts.find((post) => isAnswer(post) || post.message.includes(`@${username}`));
      return next !== undefined && isAnswer(next);
    }),
    distinctUntilChanged(),
  );
}
