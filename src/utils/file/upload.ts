import type {IntlShape} from 'react-intl';

import {files} from '@/platform/files';
import type {PickedFile} from '@/platform/pickers';
import type {FileInfo, FileUploadResponse} from '@/types/file';

import {generateId} from '../ids';
import {logError} from '../log';
import {extractExtension, lookupMimeType} from './mime';
import {getFormattedFileSize} from './size';

/** Describes picked files for their upload. One that cannot be read is logged and left out. */
export function extractFileInfo(picked: readonly PickedFile[]): FileInfo[] {
  return picked.flatMap((item) => {
    if (!item.uri) {
      logError('extractFileInfo no file or url');
      return [];
    }
    try {
      return describe(item);
    } catch (error) {
      logError('extractFileInfo', error);
      return [];
    }
  });
}

export function fileSizeWarning(intl: IntlShape, maxBytes: number): string {
  return intl.formatMessage(
    {id: 'file_upload.fileAbove', defaultMessage: 'Files must be less than {max}'},
    {max: getFormattedFileSize(maxBytes)},
  );
}

export function fileMaxWarning(intl: IntlShape, count: number): string {
  return intl.formatMessage(
    {id: 'mobile.file_upload.max_warning', defaultMessage: 'Uploads limited to {count} files maximum.'},
    {count},
  );
}

export function uploadDisabledWarning(intl: IntlShape): string {
  return intl.formatMessage({
    id: 'mobile.file_upload.disabled2',
    defaultMessage: 'File uploads from mobile are disabled.',
  });
}

/**
 * Why an upload has failed: in the server's own words, unless it broke off. Where a file is too large, the line is
 * often just closed, which looks the same as a bad connection, or something before the server refuses it without words.
 */
export function getUploadErrorMessage(intl: IntlShape, message: string, errorName = ''): string {
  const hasBrokenOff =
    !message ||
    message.startsWith('URLSessionTask failed with error:') ||
    errorName.startsWith('java.net.') ||
    errorName === 'TransportError';
  if (!hasBrokenOff) {
    return message;
  }
  return intl.formatMessage({
    id: 'mobile.file_upload.network_unavailable',
    defaultMessage: "File couldn't be uploaded. The connection broke off, or the server doesn't accept the file.",
  });
}

function describe({uri, fileName, fileSize, type}: PickedFile): FileInfo {
  const name = fileName || uri.slice(uri.lastIndexOf('/') + 1);
  return {
    clientId: generateId(),
    localPath: uri,
    name,
    extension: name.includes('.') ? extractExtension(name) : '',
    size: fileSize ?? (uri.startsWith('content:') ? 0 : sizeOnDevice(uri)),
    mime_type: type || lookupMimeType(name),
    progress: 0,
    loading: true,
  };
}

function sizeOnDevice(uri: string): number {
  const {exists, size} = files.info(uri);
  if (!exists) {
    throw new Error('The picked file does not exist');
  }
  return size;
}

/** The server's record of the file, from its answer to an upload. */
export function uploadedFileOf(data: unknown): FileInfo | undefined {
  return isUploadResponse(data) ? data.file_infos.at(0) : undefined;
}

function isUploadResponse(data: unknown): data is FileUploadResponse {
  return typeof data === 'object' && data !== null && 'file_infos' in data && Array.isArray(data.file_infos);
}
