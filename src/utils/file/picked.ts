import {files, folderOf, nameOf} from '@/platform/files';
import type {PickedFile} from '@/platform/pickers';
import type {FileInfo} from '@/types/file';

import {logWarning} from '../log';
import {deleteFile, getPickedFilesFolder} from './cache';
import {extractFileInfo} from './upload';

/** While true, copies may belong to a draft that is not stored yet, so none may be deleted as unused. */
let hasPicked = false;

/**
 * Copies picked or pasted files to where they outlive a restart, and describes them for their upload.
 * One that cannot be copied is logged and left out, and the reason given to `onFailure`.
 * With `moves`, a file that the app has already is not copied, but moved.
 */
export async function keepPickedFiles(
  serverUrl: string,
  picked: readonly PickedFile[],
  onFailure: (error: unknown) => void = () => {},
  {moves = false} = {},
): Promise<FileInfo[]> {
  hasPicked = true;
  const distinct = [...new Map(picked.map((file) => [file.uri, file])).values()];
  const copies = await Promise.all(distinct.map((file) => keepCopy(serverUrl, file, onFailure, moves)));
  return extractFileInfo(copies.flat());
}

/** Deletes what `keepPickedFiles` made, and nothing else. */
export function discardPickedFile(serverUrl: string, {localPath = ''}: Pick<FileInfo, 'localPath'>): void {
  if (isPickedFile(serverUrl, localPath)) {
    deleteFile(folderOf(localPath));
  }
}

export function isPickedFile(serverUrl: string, path: string): boolean {
  return folderOf(folderOf(path)) === getPickedFilesFolder(serverUrl);
}

/** The folders of all copies from earlier runs, one for each file. Empty once this run has made copies. */
export function findOldPickedFolders(serverUrl: string): string[] {
  const folder = getPickedFilesFolder(serverUrl);
  return hasPicked ? [] : files.list(folder).map((name) => `${folder}/${name}`);
}

async function keepCopy(
  serverUrl: string,
  file: PickedFile,
  onFailure: (error: unknown) => void,
  moves: boolean,
): Promise<PickedFile[]> {
  try {
    const name = file.fileName || nameOf(file.uri);
    const uri = await files.keepCopy(file.uri, name, getPickedFilesFolder(serverUrl), {moves});
    return [{...file, uri, fileName: nameOf(uri)}];
  } catch (error) {
    logWarning('A picked file could not be copied', error);
    onFailure(error);
    return [];
  }
}
