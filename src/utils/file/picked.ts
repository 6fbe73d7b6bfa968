import {files, folderOf, nameOf} from '@/platform/files';
import type {PickedFile} from '@/platform/pickers';
import type {FileInfo} from '@/types/file';

import {logWarning} from '../log';
import {deleteFile, getPickedFilesFolder} from './cache';
import {extractFileInfo} from './upload';

/**
 * Copies picked or pasted files to where they outlive a restart, and describes them for their upload.
 * One that cannot be copied is logged and left out.
 */
export async function keepPickedFiles(serverUrl: string, picked: readonly PickedFile[]): Promise<FileInfo[]> {
  const distinct = [...new Map(picked.map((file) => [file.uri, file])).values()];
  const copies = await Promise.all(distinct.map((file) => keepCopy(serverUrl, file)));
  return extractFileInfo(copies.flat());
}

/** Deletes what `keepPickedFiles` made, and nothing else. */
export function discardPickedFile(serverUrl: string, {localPath = ''}: Pick<FileInfo, 'localPath'>): void {
  const folder = folderOf(localPath);
  if (folderOf(folder) === getPickedFilesFolder(serverUrl)) {
    deleteFile(folder);
  }
}

async function keepCopy(serverUrl: string, file: PickedFile): Promise<PickedFile[]> {
  try {
    const uri = await files.keepCopy(file.uri, file.fileName || nameOf(file.uri), getPickedFilesFolder(serverUrl));
    return [{...file, uri, fileName: nameOf(uri)}];
  } catch (error) {
    logWarning('A picked file could not be copied', error);
    return [];
  }
}
