import {buildFilePreviewUrl, buildFileUrl} from '@/actions/remote/file';
import {files} from '@/platform/files';
import type {FileInfo} from '@/types/file';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {fileExists} from '@/utils/file/cache';
import {isGif, isImage, isSvg} from '@/utils/file/kinds';

/** The best address to show a file from, or the empty string. Never store it: in a browser it may die with the page. */
export function fileDisplayUri(serverUrl: string, file: FileInfo): string {
  return fileDisplayUris(serverUrl, file).at(0) ?? '';
}

/** Every address that shows the file, the cheapest first: the copy on this device, the preview, the whole file. */
export function fileDisplayUris(serverUrl: string, file: FileInfo): string[] {
  if (isRejected(serverUrl, file)) {
    return [];
  }
  const {id, localPath} = file;
  const hasPreview = file.has_preview_image && isImage(file) && !isGif(file);
  return [
    localPath && (isPickedAddress(file) || fileExists(localPath)) && files.displayUri(localPath),
    id && hasPreview && buildFilePreviewUrl(serverUrl, id),
    id && buildFileUrl(serverUrl, id, file.update_at),
  ].flatMap((uri) => uri || []);
}

/**
 * Whether the path is an address that shows a file which was just attached. An SVG is not shown by it: in a tab of its
 * own, its script would run as if it were the app's.
 */
function isPickedAddress(file: FileInfo): boolean {
  return /^(blob|content):/.test(file.localPath ?? '') && !isSvg(file);
}

/** A plugin of the server has refused to hand the file out. */
export function isRejected(serverUrl: string, {id}: FileInfo): boolean {
  return id !== undefined && EphemeralStore.isFileRejected(serverUrl, id);
}
