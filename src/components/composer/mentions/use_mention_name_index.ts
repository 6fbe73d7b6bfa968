import {EMPTY, map, type Observable} from 'rxjs';

import {useObserved} from '@/database/hooks';
import {queryAllUsers} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {buildMentionNameIndex, EMPTY_MENTION_NAME_INDEX, type MentionNameIndex} from '@/utils/mention_names';

/** Reads every stored user, so set `isNeeded` to false as long as nobody needs the index. */
export function useMentionNameIndex({isNeeded = true} = {}): MentionNameIndex {
  const {database} = useServer();
  const index = useObserved(() => (isNeeded ? observeMentionNameIndex(database) : EMPTY), [database, isNeeded]);
  return index ?? EMPTY_MENTION_NAME_INDEX;
}

export function observeMentionNameIndex(database: Database): Observable<MentionNameIndex> {
  return queryAllUsers(database)
    .observe(['username', 'firstName', 'lastName', 'nickname', 'deleteAt'])
    .pipe(map(buildMentionNameIndex));
}
