import {localAction} from '@/actions/frame';
import {QX_TABLES} from '@/constants/database';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {queryFilesForPost} from '@/database/queries/file';
import {like, oneOf} from '@/database/records/conditions';
import {showSnackBar} from '@/managers/snack_bar';
import {files} from '@/platform/files';
import type {FileInfo} from '@/types/file';
import {deleteDownloads, getLocalFilePathFromFile, isCachedFile, listDownloads} from '@/utils/file/cache';
import {discardPickedFile, findOldPickedFolders, isPickedFile, keepPickedFiles} from '@/utils/file/picked';

const {DRAFT, FILE} = QX_TABLES.SERVER;

/** Keeps a file that a picker gave or the user pasted. The user is told if it cannot be read, or does not fit. */
export async function keepForUpload(serverUrl: string, {localPath: uri = '', name, mime_type: type}: FileInfo) {
  const tell = (error: unknown) => showSnackBar({barType: SNACK_BAR_TYPE.FILE_UNREADABLE, error});
  // Some pickers make a copy for the app, which nobody else needs.
  const options = {moves: isCachedFile(uri)};
  const kept = await keepPickedFiles(serverUrl, [{uri, fileName: name, type}], tell, options);
  return kept.at(0);
}

/**
 * Moves the copies of sent files to the server's folder in this device's cache, which the user and the server's policy
 * can empty.
 */
export function moveSentFilesToCache(serverUrl: string, postId: string) {
  return localAction('moveSentFilesToCache', serverUrl, async ({database}) => {
    for (const file of await queryFilesForPost(database, postId).fetch()) {
      const localPath = file.localPath ?? '';
      if (isPickedFile(serverUrl, localPath) && files.exists(localPath)) {
        const path = getLocalFilePathFromFile(serverUrl, file);
        files.move(localPath, path);
        discardPickedFile(serverUrl, {localPath});
        await file.update((row) => {
          row.localPath = path;
        });
      }
    }
    return {};
  });
}

/** Deletes downloaded files that no stored message has any more. Nothing tells this device of some deletions. */
export function deleteUnusedDownloads(serverUrl: string) {
  return localAction('deleteUnusedDownloads', serverUrl, async ({database}) => {
    const ids = listDownloads(serverUrl);
    if (ids.length > 0) {
      const known = new Set(
        await database
          .table(FILE)
          .where({id: oneOf(ids)})
          .fetchIds(),
      );
      deleteDownloads(
        serverUrl,
        ids.filter((id) => !known.has(id)),
      );
    }
    return {};
  });
}

/** Deletes copies from earlier runs that belong to no draft or unsent message. */
export function deleteUnusedPickedFiles(serverUrl: string) {
  return localAction('deleteUnusedPickedFiles', serverUrl, async ({database}) => {
    const folders = findOldPickedFolders(serverUrl);
    if (folders.length > 0) {
      const drafts = await database.table(DRAFT).fetch();
      const attached = [
        ...drafts.flatMap((draft) => draft.files),
        ...(await database
          .table(FILE)
          .where({localPath: like('%/picked/%')})
          .fetch()),
      ];
      const paths = attached.flatMap(({localPath}) => localPath || []);
      folders
        .filter((folder) => !paths.some((path) => path.includes(`${folder}/`)))
        .forEach((folder) => files.remove(folder));
    }
    return {};
  });
}
