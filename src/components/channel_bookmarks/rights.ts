import {useObservedAll} from '@/database/hooks';
import {observeCanAddBookmarks, observeCanDeleteBookmarks, observeCanEditBookmarks} from '@/database/queries/bookmark';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeCanDownloadFiles, observeEnableSecureFilePreview} from '@/database/queries/features';
import {useServer} from '@/database/server_context';

export type BookmarkRights = NonNullable<ReturnType<typeof useBookmarkRights>>;
export type BookmarkOption = 'edit' | 'copy' | 'share' | 'delete';

type Subject = {isLink: boolean; hasFile: boolean; isCopyProtected: boolean};

export function useBookmarkRights(channelId: string) {
  const {database} = useServer();
  return useObservedAll(
    () => ({
      canAdd: observeCanAddBookmarks(database, channelId),
      canEdit: observeCanEditBookmarks(database, channelId),
      canDelete: observeCanDeleteBookmarks(database, channelId),
      canDownloadFiles: observeCanDownloadFiles(database),
      enableSecureFilePreview: observeEnableSecureFilePreview(database),
      publicLinkEnabled: observeConfigBooleanValue(database, 'EnablePublicLink'),
    }),
    [database, channelId],
  );
}

/** What a bookmark's sheet offers, in its order. */
export function bookmarkOptions({isLink, hasFile, isCopyProtected}: Subject, rights: BookmarkRights): BookmarkOption[] {
  const mayLeaveApp = !rights.enableSecureFilePreview;
  const offered: Array<BookmarkOption | false> = [
    rights.canEdit && 'edit',
    mayLeaveApp && !isCopyProtected && (isLink || (hasFile && rights.publicLinkEnabled)) && 'copy',
    mayLeaveApp && (isLink || (hasFile && rights.canDownloadFiles)) && 'share',
    rights.canDelete && 'delete',
  ];
  return offered.filter((option) => option !== false);
}
