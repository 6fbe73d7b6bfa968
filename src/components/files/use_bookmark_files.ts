import {combineLatest, map, type Observable, of} from 'rxjs';

import {useObserved} from '@/database/hooks';
import {observeFileById} from '@/database/queries/file';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import type {FileInfo} from '@/types/file';

type Bookmark = {fileId?: string | null; ownerId: string};

/** The stored files of the bookmarks that have one, in the bookmarks' order. */
export function useChannelBookmarkFiles(bookmarks: readonly Bookmark[]): FileInfo[] {
  const {database} = useServer();
  return useObserved(() => observeBookmarkFiles(database, bookmarks), [database, bookmarks]) ?? [];
}

function observeBookmarkFiles(database: Database, bookmarks: readonly Bookmark[]): Observable<FileInfo[]> {
  const files = bookmarks.flatMap(({fileId, ownerId}) =>
    fileId ? observeFileById(database, fileId).pipe(map((file) => file?.toFileInfo(ownerId) ?? [])) : [],
  );
  return files.length > 0 ? combineLatest(files).pipe(map((found) => found.flat())) : of([]);
}
