import {CANCELLED, type ProgressListener, startTransfer, type Transfer, TransportError} from '@/platform/http';
import type {FileInfo} from '@/types/file';
import type {GalleryItem} from '@/types/gallery';
import {fileExists, getLocalFilePathFromFile} from '@/utils/file/cache';
import {emptyFunction} from '@/utils/functions';

import {downloadFile, downloadProfileImage} from './file';

type Download = {transfer: Transfer<unknown>; waiting: Set<ProgressListener>};

const downloads = new Map<string, Download>();

/**
 * The path of the file on this device: a copy that is there, or else its download. Callers who want the same file
 * share one download, which stops when the last of them has cancelled.
 */
export function ensureLocalFile(serverUrl: string, file: FileInfo): Transfer<string> {
  return ensureLocal(serverUrl, file, (path) => downloadFile(serverUrl, file, path));
}

/** The file is named after the person. Each version of the picture gets a file of its own. */
export function ensureLocalProfileImage(
  serverUrl: string,
  {id, name, lastPictureUpdate}: Pick<GalleryItem, 'id' | 'name' | 'lastPictureUpdate'>,
): Transfer<string> {
  const file = {
    id: `${id}${lastPictureUpdate}`,
    name: `${name}.png`,
    extension: 'png',
    mime_type: 'image/png',
    size: 0,
  };
  return ensureLocal(serverUrl, file, (path) => downloadProfileImage(serverUrl, id, lastPictureUpdate, path));
}

function ensureLocal(serverUrl: string, file: FileInfo, downloadTo: (path: string) => Transfer<unknown>) {
  let cancel = emptyFunction;
  const findOrDownload = async (report: ProgressListener) => {
    if (file.localPath && fileExists(file.localPath)) {
      return file.localPath;
    }
    const path = getLocalFilePathFromFile(serverUrl, file);
    if (!fileExists(path)) {
      const download = downloads.get(path) ?? share(downloadTo(path), path);
      download.waiting.add(report);
      await new Promise((resolve, reject) => {
        download.transfer.then(resolve, reject);
        cancel = () => {
          reject(new TransportError(CANCELLED));
          leave(download, path, report);
        };
      });
    }
    return path;
  };
  return startTransfer(findOrDownload, () => cancel());
}

function share(transfer: Transfer<unknown>, path: string): Download {
  const download: Download = {transfer, waiting: new Set()};
  const end = () => forget(download, path);
  download.transfer.progress((...progress) => download.waiting.forEach((report) => report(...progress))).then(end, end);
  downloads.set(path, download);
  return download;
}

function leave(download: Download, path: string, report: ProgressListener) {
  download.waiting.delete(report);
  if (download.waiting.size === 0) {
    forget(download, path);
    download.transfer.cancel();
  }
}

/** Forgets the download, but not the next one of the same file: that may have begun before a cancelled one ends. */
function forget(download: Download, path: string) {
  if (downloads.get(path) === download) {
    downloads.delete(path);
  }
}
