import {createChangeable} from '@/actions/changeable';
import {removeDraftFile, updateDraftFile} from '@/actions/local/draft';
import {changeDraft, type DraftPlace} from '@/actions/local/draft_change';
import {keepForUpload} from '@/actions/local/picked_files';
import {uploadFile} from '@/actions/remote/file';
import {PROGRESS_TIME_TO_STORE} from '@/constants/file';
import {HTTP_CREATED} from '@/constants/network';
import {appState, type AppStateName} from '@/platform/app_state';
import type {ProgressListener, UploadAnswer} from '@/platform/http';
import type {FileInfo} from '@/types/file';
import {startDetached} from '@/utils/detached';
import {getFullErrorMessage, isErrorWithMessage} from '@/utils/errors';
import {discardPickedFile, isPickedFile} from '@/utils/file/picked';
import {uploadedFileOf} from '@/utils/file/upload';
import {emptyFunction} from '@/utils/functions';
import {logWarning} from '@/utils/log';

type ErrorListener = (message: string, errorName?: string) => void;

type FileCallback = (file: FileInfo) => void;

type Upload = {
  clientId: string;
  fileInfo: FileInfo;
  serverUrl: string;
  channelId: string;
  rootId: string;
  lastTimeStored: number;
  onError: Set<ErrorListener>;
  onProgress: Set<ProgressListener>;
  /** Set for a post that is being edited: each new state of the file goes there instead of into a draft. */
  updateFileCallback?: FileCallback;
  cancel?: () => void;
};

/** Runs the uploads of all drafts, also of drafts that are not on screen, and writes each outcome into its draft. */
class DraftEditPostUploadManagerSingleton {
  private readonly uploads = new Map<string, Upload>();
  private previousAppState = appState.current();

  constructor() {
    appState.onChange((state) => this.onAppStateChange(state));
  }

  prepareUpload(
    serverUrl: string,
    fileInfo: FileInfo,
    channelId: string,
    rootId: string,
    {skipBytes = 0, updateFileCallback}: {skipBytes?: number; updateFileCallback?: FileCallback} = {},
  ): void {
    const {clientId = ''} = fileInfo;
    const upload: Upload = {
      clientId,
      fileInfo,
      serverUrl,
      channelId,
      rootId,
      updateFileCallback,
      lastTimeStored: 0,
      onError: new Set(),
      onProgress: new Set(),
    };
    this.cancel(clientId);
    this.uploads.set(clientId, upload);
    if (isPickedFile(serverUrl, fileInfo.localPath ?? '')) {
      this.send(upload, skipBytes);
    } else {
      startDetached(this.copyAndSend(upload), 'Attaching a file');
    }
  }

  /** Copies the file first: it may lie in a cloud, and be out of reach after this run. Its draft shows it already. */
  private async copyAndSend(upload: Upload) {
    const {serverUrl, clientId, fileInfo} = upload;
    const copy = await keepForUpload(serverUrl, fileInfo);
    if (!this.isRunning(upload)) {
      discardPickedFile(serverUrl, copy ?? {});
    } else if (copy) {
      upload.fileInfo = {...fileInfo, ...copy, clientId};
      handOn(upload, upload.fileInfo);
      this.send(upload);
    } else {
      this.fail(upload);
    }
  }

  private send(upload: Upload, skipBytes = 0) {
    const {serverUrl, fileInfo, channelId} = upload;
    const started = uploadFile(serverUrl, fileInfo, channelId, {
      onProgress: (fraction, bytesRead) => this.handleProgress(upload, fraction, bytesRead),
      onComplete: (answer) => this.handleComplete(upload, answer),
      onError: (error) => this.handleError(upload, messageOf(error), error instanceof Error ? error.name : undefined),
      skipBytes,
    });
    if ('error' in started) {
      this.handleError(upload, getFullErrorMessage(started.error));
    } else {
      upload.cancel = started.cancel;
    }
  }

  retry(
    serverUrl: string,
    failedFile: FileInfo,
    channelId: string,
    rootId: string,
    updateFileCallback?: FileCallback,
  ): void {
    const file = {...failedFile, failed: false};
    handOn({serverUrl, channelId, rootId, updateFileCallback}, file);
    this.prepareUpload(serverUrl, file, channelId, rootId, {skipBytes: file.bytesRead, updateFileCallback});
  }

  /** Leaves the draft alone: the caller removes the file from it. */
  cancel(clientId: string): void {
    const upload = this.uploads.get(clientId);
    this.uploads.delete(clientId);
    upload?.cancel?.();
  }

  /** Call this when the draft of these uploads moves to the thread. */
  moveToThread(place: DraftPlace, rootId: string): void {
    this.uploadsOf(place).forEach((upload) => {
      upload.rootId = rootId;
    });
  }

  isUploading(clientId = ''): boolean {
    return this.uploads.has(clientId);
  }

  /** Whether the draft gets a file that its composer does not show yet, since it was attached a moment ago. */
  isAttaching(place: DraftPlace, shown: readonly FileInfo[]): boolean {
    return this.uploadsOf(place).some((upload) => !shown.some(({clientId}) => clientId === upload.clientId));
  }

  /** Gives a function that removes the listener, or undefined when the file is not uploading. */
  registerProgressHandler(clientId: string, listener: ProgressListener) {
    return listen(this.uploads.get(clientId)?.onProgress, listener);
  }

  registerErrorHandler(clientId: string, listener: ErrorListener) {
    return listen(this.uploads.get(clientId)?.onError, listener);
  }

  private handleProgress(upload: Upload, fraction: number, bytesRead: number) {
    if (!this.isRunning(upload)) {
      return;
    }
    upload.fileInfo = {...upload.fileInfo, bytesRead};
    upload.onProgress.forEach((listener) => listener(fraction, bytesRead));
    if (appState.current() !== 'active' && upload.lastTimeStored + PROGRESS_TIME_TO_STORE < Date.now()) {
      storeProgress(upload);
    }
  }

  private handleComplete(upload: Upload, {code, data}: UploadAnswer) {
    const uploaded = code === HTTP_CREATED ? uploadedFileOf(data) : undefined;
    if (!uploaded) {
      this.handleError(upload, messageOf(data), undefined, code);
    } else if (this.isRunning(upload)) {
      upload.fileInfo = {...uploaded, clientId: upload.clientId, localPath: upload.fileInfo.localPath};
      // Ends only when the draft has the file's id: until then the message would go without the file.
      handOn(upload, upload.fileInfo, () => this.end(upload));
    }
  }

  private handleError(upload: Upload, message: string, errorName?: string, status?: number) {
    if (this.fail(upload)) {
      logWarning('Uploading a file failed', status ?? '', message);
      upload.onError.forEach((listener) => listener(message, errorName));
    }
  }

  private fail(upload: Upload) {
    const wasRunning = this.end(upload);
    if (wasRunning) {
      handOn(upload, {...upload.fileInfo, failed: true});
    }
    return wasRunning;
  }

  private uploadsOf({serverUrl, channelId, rootId}: DraftPlace) {
    return [...this.uploads.values()].filter(
      (upload) =>
        upload.serverUrl === serverUrl &&
        upload.channelId === channelId &&
        upload.rootId === rootId &&
        !upload.updateFileCallback,
    );
  }

  private onAppStateChange(state: AppStateName) {
    if (state !== 'active' && this.previousAppState === 'active') {
      this.uploads.forEach(storeProgress);
    }
    this.previousAppState = state;
  }

  /** A transfer that was cancelled or replaced may still report. */
  private isRunning(upload: Upload) {
    return this.uploads.get(upload.clientId) === upload;
  }

  private end(upload: Upload) {
    return this.isRunning(upload) && this.uploads.delete(upload.clientId);
  }
}

export const DraftEditPostUploadManager = new DraftEditPostUploadManagerSingleton();

/** Whether the app was closed while this file was uploading. */
export function isInterrupted({id, failed, clientId}: FileInfo): boolean {
  return !id && !failed && !DraftEditPostUploadManager.isUploading(clientId);
}

/** Marks interrupted uploads as failed. Else they would look uploaded, and the message would go without them. */
export function failInterruptedUploads(serverUrl: string, channelId: string, rootId: string) {
  return changeDraft('failInterruptedUploads', {serverUrl, channelId, rootId}, (draft) =>
    draft?.files.some(isInterrupted)
      ? {files: draft.files.map((file) => (isInterrupted(file) ? {...file, failed: true} : file))}
      : 'keep',
  );
}

/** The files that are being taken out of their drafts, by `clientId`. No message takes them along. */
export const removals = createChangeable<boolean>();

/** Takes a file out of its draft, with its upload and its copy on this device. */
export async function removeAttachment(serverUrl: string, channelId: string, rootId: string, file: FileInfo) {
  const {clientId = ''} = file;
  DraftEditPostUploadManager.cancel(clientId);
  const result = await removals.change(serverUrl, clientId, true, () =>
    removeDraftFile(serverUrl, channelId, rootId, clientId),
  );
  if (!('error' in result)) {
    discardPickedFile(serverUrl, file);
  }
  return result;
}

function storeProgress(upload: Upload) {
  upload.lastTimeStored = Date.now();
  handOn(upload, upload.fileInfo);
}

/** Drafts are changed in the order of the calls, so an older state never overwrites a newer one. */
function handOn(
  {
    serverUrl,
    channelId,
    rootId,
    updateFileCallback,
  }: Pick<Upload, 'serverUrl' | 'channelId' | 'rootId' | 'updateFileCallback'>,
  file: FileInfo,
  onStored: () => void = emptyFunction,
) {
  if (updateFileCallback) {
    updateFileCallback(file);
    onStored();
  } else {
    startDetached(updateDraftFile(serverUrl, channelId, rootId, file).then(onStored), 'Storing an upload');
  }
}

function listen<Listener>(listeners: Set<Listener> | undefined, listener: Listener): (() => void) | undefined {
  listeners?.add(listener);
  return listeners && (() => void listeners.delete(listener));
}

function messageOf(failure: unknown): string {
  return isErrorWithMessage(failure) ? failure.message : '';
}
