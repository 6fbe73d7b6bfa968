import {localAction} from '@/actions/frame';
import {QX_TABLES} from '@/constants/database';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {queryFilesForPost} from '@/database/queries/file';
import {like} from '@/database/records/conditions';
import {showSnackBar} from '@/managers/snack_bar';
import {files} from '@/platform/files';
import type {PickedFile} from '@/platform/pickers';
import type {FileInfo} from '@/types/file';
import {getLocalFilePathFromFile} from '@/utils/file/cache';
import {discardPickedFile, findOldPickedFolders, isPickedFile, keepPickedFiles} from '@/utils/file/picked';

const {DRAFT, FILE} = QX_TABLES.SERVER;

/** Copies picked files for a draft. The user is told of those that cannot be read, or for which there is no room. */
export function keepFilesForDraft(serverUrl: string, picked: readonly PickedFile[]): Promise<FileInfo[]> {
  return keepPickedFiles(serverUrl, picked, (error) => showSnackBar({barType: SNACK_BAR_TYPE.FILE_UNREADABLE, error}));
}

/** Moves the copies of sent files to the server's cache, which the user and the server's policy can empty. */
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
