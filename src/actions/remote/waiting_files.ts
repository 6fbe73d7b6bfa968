// A message that was shared from another app is stored as unsent before its files are on the server. Until then, each
// file has an id that only this device knows.

import {storeChanges} from '@/actions/local/batch';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import type {FileModel} from '@/database/models/file';
import {getFileById, queryFilesForPost} from '@/database/queries/file';
import type {UploadAnswer} from '@/platform/http';
import type {FileInfo} from '@/types/file';
import type {RawPost} from '@/types/post';
import {isErrorWithMessage} from '@/utils/errors';
import {getUploadErrorMessage, uploadedFileOf} from '@/utils/file/upload';
import {generateId} from '@/utils/ids';
import {getIntlShape} from '@/utils/intl';
import {createServerStore} from '@/utils/store';
import {isRecord} from '@/utils/type_tests';

import {uploadFile} from './file';

const WAITING = 'waiting';

/** By file: how much of it has been uploaded, from 0 to 1. Nothing while it isn't uploading. */
export const waitingUploads = createServerStore<number | undefined>(undefined);

/** Gives an id to a file that has none of the server's. */
export function withFileId(file: FileInfo): FileInfo & {id: string} {
  return {...file, id: file.id || generateId(WAITING)};
}

/**
 * Uploads what an unsent message still lacks, and gives the message with the server's files. Throws at the first
 * failure; what has arrived by then is not uploaded again.
 */
export async function uploadWaitingFiles(serverUrl: string, copy: RawPost): Promise<RawPost> {
  if (!copy.file_ids?.some(isWaiting)) {
    return copy;
  }
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const files = queryFilesForPost(database, copy.id);
  for (const file of await files.fetch()) {
    if (isWaiting(file.id)) {
      const uploaded = await upload(serverUrl, file, copy.channel_id);
      if (!(await getFileById(database, file.id))) {
        throw new Error('The message was deleted while its files were uploading.');
      }
      const onServer = {...uploaded, post_id: copy.id, localPath: file.localPath ?? undefined};
      const changes = [
        operator.handleFiles({files: [onServer], prepareRecordsOnly: true}),
        [file.prepareDestroyPermanently()],
      ];
      await storeChanges(operator, changes, 'uploadWaitingFiles');
    }
  }
  return {...copy, file_ids: await files.fetchIds()};
}

function isWaiting(fileId: string): boolean {
  return fileId.startsWith(`${WAITING}-`);
}

function upload(serverUrl: string, {id, localPath}: FileModel, channelId: string) {
  const progress = waitingUploads.of(serverUrl, id);
  progress.set(0);
  return new Promise<FileInfo>((resolve, reject) => {
    // With a status code, the error is treated like one of the server, and its text is shown to the user. The id tells
    // that it comes from the server itself, not from a proxy.
    const onError = (failure: unknown, status_code = 0) => {
      const words = isErrorWithMessage(failure) ? failure.message : '';
      const message = getUploadErrorMessage(getIntlShape(), words, failure instanceof Error ? failure.name : '');
      const server_error_id = isRecord(failure) ? failure.id : undefined;
      reject(Object.assign(new Error(message), {status_code, server_error_id}));
    };
    const onComplete = ({code, data}: UploadAnswer) => {
      const uploaded = uploadedFileOf(data);
      return uploaded?.id ? resolve(uploaded) : onError(data, code);
    };
    const started = uploadFile(serverUrl, {localPath: localPath ?? ''}, channelId, {
      onProgress: (fraction) => progress.set(fraction),
      onComplete,
      onError,
    });
    if ('error' in started) {
      reject(started.error);
    }
  }).finally(() => progress.set(undefined));
}
