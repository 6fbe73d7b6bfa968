import {useEffect, useRef, useState} from 'react';
import {useIntl} from 'react-intl';

import {addFilesToDraft} from '@/actions/local/draft';
import type {DraftPlace} from '@/actions/local/draft_change';
import {DEFAULT_SERVER_MAX_FILE_SIZE} from '@/constants/draft';
import {SECOND} from '@/constants/durations';
import {UPLOAD_ERROR_SHOW_INTERVAL} from '@/constants/file';
import {useObservedAll} from '@/database/hooks';
import {observeConfigIntValue, observeMaxFileCount} from '@/database/queries/config';
import {observeCanUploadFiles} from '@/database/queries/features';
import {useServer} from '@/database/server_context';
import {DraftEditPostUploadManager} from '@/managers/draft_uploads';
import {tellingFailure} from '@/managers/snack_bar';
import {announce} from '@/platform/announcer';
import type {FileInfo} from '@/types/file';
import {startDetached} from '@/utils/detached';
import {deleteFile, isCachedFile} from '@/utils/file/cache';
import {fileMaxWarning, fileSizeWarning, getUploadErrorMessage, uploadDisabledWarning} from '@/utils/file/upload';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

/** Holds the files instead of a draft, while a post is edited. */
type FileHolder = {add: (files: readonly FileInfo[]) => void; updateFileCallback: (file: FileInfo) => void};

/** Attaches files within the server's limits, and tells for some seconds why one was refused or has failed. */
export function useAddFiles(
  {serverUrl, channelId, rootId}: DraftPlace,
  attached: readonly FileInfo[],
  holder?: FileHolder,
) {
  const intl = useIntl();
  const {canUploadFiles, maxFileCount, maxFileSize} = useUploadLimits();
  const {uploadError, newUploadError} = useFileUploadError();
  const onFailure = useLatestCallback((message: string, name?: string) =>
    newUploadError(getUploadErrorMessage(intl, message, name)),
  );

  const refusedAt = useRef(0);

  function refusalOf(files: readonly FileInfo[]) {
    if (!canUploadFiles) {
      return uploadDisabledWarning(intl);
    }
    if (attached.length + files.length > maxFileCount) {
      return fileMaxWarning(intl, maxFileCount);
    }
    return files.some(({size}) => size > maxFileSize) ? fileSizeWarning(intl, maxFileSize) : undefined;
  }

  function addToDraft(files: readonly FileInfo[]) {
    const adding = tellingFailure(addFilesToDraft(serverUrl, channelId, rootId, files)).then((result) => {
      if ('error' in result) {
        // The next message must not wait for files that were not attached.
        files.forEach(({clientId = ''}) => DraftEditPostUploadManager.cancel(clientId));
      }
    });
    startDetached(adding, 'Attaching files');
  }

  const addFiles = useLatestCallback((files: readonly FileInfo[]) => {
    if (files.length === 0) {
      return;
    }
    const refusal = refusalOf(files);
    newUploadError(refusal);
    if (refusal) {
      refusedAt.current = Date.now();
      // Deletes what a picker has copied for the app, never the user's own file.
      files.forEach(({localPath = ''}) => isCachedFile(localPath) && deleteFile(localPath));
    } else {
      (holder?.add ?? addToDraft)(files);
      const names = files.map(({name}) => name).join(', ');
      announce(intl.formatMessage({id: 'file_upload.attached', defaultMessage: 'Attached: {names}'}, {names}));
      for (const file of files) {
        const options = {updateFileCallback: holder?.updateFileCallback};
        DraftEditPostUploadManager.prepareUpload(serverUrl, file, channelId, rootId, options);
        // An upload can fail before the draft shows its file.
        DraftEditPostUploadManager.registerErrorHandler(file.clientId ?? '', onFailure);
      }
    }
  });

  // Retries need the handler too, and so do uploads that began before this composer was shown.
  useEffect(() => {
    const removers = attached.map(({clientId = ''}) =>
      DraftEditPostUploadManager.registerErrorHandler(clientId, onFailure),
    );
    return () => removers.forEach((remove) => remove?.());
  }, [attached, onFailure]);

  /** Somebody who presses Enter right after a refusal has not read the reason yet, and means to send the file. */
  const wasJustRefused = () => Date.now() - refusedAt.current < SECOND;
  return {addFiles, wasJustRefused, uploadFileError: uploadError, canUploadFiles, maxFileCount};
}

function useFileUploadError() {
  const [uploadError, setUploadError] = useState<string>();
  const timer = useLatestTimer();
  function newUploadError(text?: string) {
    setUploadError(text);
    timer.start(UPLOAD_ERROR_SHOW_INTERVAL, () => setUploadError(undefined));
  }
  return {uploadError, newUploadError};
}

function useUploadLimits() {
  const {database} = useServer();
  const limits = useObservedAll(
    () => ({
      canUploadFiles: observeCanUploadFiles(database),
      maxFileCount: observeMaxFileCount(database),
      maxFileSize: observeConfigIntValue(database, 'MaxFileSize'),
    }),
    [database],
  );
  return {
    canUploadFiles: limits?.canUploadFiles ?? false,
    maxFileCount: limits?.maxFileCount ?? 0,
    maxFileSize: limits?.maxFileSize || DEFAULT_SERVER_MAX_FILE_SIZE,
  };
}
