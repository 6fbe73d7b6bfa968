import type {FileModel} from '@/database/models/file';
import {files, nameOf} from '@/platform/files';
import type {FileInfo} from '@/types/file';

import {fileFields, type AnyFile} from '../fields';
import {urlSafeBase64Encode} from '../ids';
import {logDebug} from '../log';
import {cutText} from '../text';
import {getExtensionFromMime} from './mime';

const MAX_BASE_BYTES = 200;

/** Where the download of a file is stored. Another person has chosen its name, so that must not decide the folder. */
export function getLocalFilePathFromFile(serverUrl: string, file: AnyFile): string {
  const fileName = localFileName(file);
  if (!serverUrl || !fileName) {
    throw new Error('File path could not be set');
  }
  return `${downloadsFolder(serverUrl)}/${fileName}`;
}

/** Where the copies of picked files wait in drafts: in no cache, which the system or the user may empty. */
export function getPickedFilesFolder(serverUrl: string): string {
  return `${files.documentDir}/picked/${urlSafeBase64Encode(serverUrl)}`;
}

/** Whether the path names a file that the app may show or drop, as opposed to a database, say. */
export function isCachedFile(path: string): boolean {
  return isBelow(files.cacheDir, path.replace(/^file:\/\//, ''));
}

/** Whether the server still has the file, so that the copy may go. */
export function isDownloadedFile(serverUrl: string, path: string): boolean {
  return isBelow(serverCacheDir(serverUrl), path);
}

function isBelow(folder: string, path: string): boolean {
  return path.startsWith(`${folder}/`) && !path.split('/').includes('..');
}

export function fileExists(path: string): boolean {
  try {
    return files.exists(path);
  } catch {
    return false;
  }
}

/** Never fails: a file that stays behind is only logged. */
export function deleteFile(path: string): void {
  try {
    files.remove(path);
  } catch (error) {
    logDebug('deleteFile', error);
  }
}

/** The ids of the files that were opened or sent from here. The server has them, too. */
export function listDownloads(serverUrl: string): string[] {
  return files.list(downloadsFolder(serverUrl));
}

/**
 * Deletes the device's copies of these files. Downloads of them that are running fail. Looks at the disk only once,
 * since most files have no copy there.
 */
export function deleteDownloads(serverUrl: string, fileIds: readonly string[]): void {
  const gone = new Set(fileIds);
  listDownloads(serverUrl)
    .filter((id) => gone.has(id))
    .forEach((id) => deleteFile(`${downloadsFolder(serverUrl)}/${id}`));
}

/**
 * Deletes all downloaded files, but not their folders, without which a download that is still running in a browser
 * would fail.
 */
export function emptyDownloads(serverUrl: string): void {
  for (const id of listDownloads(serverUrl)) {
    const folder = `${downloadsFolder(serverUrl)}/${id}`;
    files.list(folder).forEach((name) => files.remove(`${folder}/${name}`));
  }
}

export function deleteFileCache(serverUrl: string): true {
  return deleteFileCacheByDir(urlSafeBase64Encode(serverUrl));
}

/** Pasted files and video stills lie here together, for all servers. */
export const SHARED_CACHE_FOLDERS = ['qxPasteInput', 'thumbnails'];

export function deleteFileCacheByDir(folderName: string): true {
  return files.deleteCacheFolder(folderName);
}

/** The folder for the server in this device's cache, if there is one, and the bytes in it. */
export function getAllFilesInCachesDirectory(serverUrl: string) {
  try {
    const folder = files.info(serverCacheDir(serverUrl));
    return folder.exists ? {files: [folder], totalSize: folder.size} : {files: [], totalSize: 0};
  } catch (error) {
    return {error};
  }
}

export function fileModelsToFileInfo(models: readonly FileModel[], authorId: string): FileInfo[] {
  return models.map((model) => model.toFileInfo(authorId));
}

/** As `fileModelsToFileInfo`, without the local paths whose files are gone: the system may empty a cache. */
export function filesLocalPathValidation(models: readonly FileModel[], authorId: string): FileInfo[] {
  return fileModelsToFileInfo(models, authorId).map((file) =>
    file.localPath && !fileExists(file.localPath) ? {...file, localPath: ''} : file,
  );
}

function downloadsFolder(serverUrl: string): string {
  return `${serverCacheDir(serverUrl)}/Files`;
}

function serverCacheDir(serverUrl: string): string {
  return `${files.cacheDir}/${urlSafeBase64Encode(serverUrl)}`;
}

/** Each file has a folder of its own, so that it keeps its name when it is saved or shared. */
function localFileName(file: AnyFile): string {
  const fields = fileFields(file);
  const id = fields.id.replace(/[^a-z0-9]/g, '');
  const name = nameOf(fields.name.replaceAll('\\', '/')).replace(/^\.+$/, '');
  const extension = (fields.extension || getExtensionFromMime(fields.mimeType))?.replace(/[^\w-]/g, '');
  const fullName = name.includes('.') || !extension ? name : `${name || id}.${extension}`;
  return [id, cutFileName(fullName || id)].filter(Boolean).join('/');
}

/** Disks measure names in bytes, of which an accented letter takes two or three. */
function cutFileName(name: string): string {
  const ending = /\.\w{1,16}$/.exec(name)?.[0] ?? '';
  let base = name.slice(0, name.length - ending.length);
  while (new TextEncoder().encode(base).length > MAX_BASE_BYTES) {
    base = cutText(base, base.length - 1);
  }
  return base + ending;
}
