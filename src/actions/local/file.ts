import {localAction} from '@/actions/frame';
import type {FileModel} from '@/database/models/file';
import {getConfigBooleanValue} from '@/database/queries/config';
import {getFileById} from '@/database/queries/file';
import {deleteFileCache} from '@/utils/file/cache';

export function updateLocalFilePath(serverUrl: string, fileId: string, localPath: string) {
  return changeFile('updateLocalFilePath', serverUrl, fileId, {localPath});
}

export function setFileAsBlocked(serverUrl: string, fileId: string) {
  return changeFile('setFileAsBlocked', serverUrl, fileId, {isBlocked: true});
}

/** Files that may not leave the app are kept only while it runs. This deletes what the last run has left. */
export function deleteProtectedFiles(serverUrl: string) {
  return localAction('deleteProtectedFiles', serverUrl, async ({database}) => {
    if (await getConfigBooleanValue(database, 'MobileEnableSecureFilePreview')) {
      deleteFileCache(serverUrl);
    }
    return {};
  });
}

function changeFile(
  name: string,
  serverUrl: string,
  fileId: string,
  fields: Partial<Pick<FileModel, 'isBlocked' | 'localPath'>>,
) {
  return localAction(name, serverUrl, async ({database}) => {
    const file = await getFileById(database, fileId);
    await file?.update((row) => Object.assign(row, fields));
    return {};
  });
}
