import {type ActionResult, requestAction} from '@/actions/frame';
import {NetworkManager} from '@/client/network_manager';
import type {Client} from '@/client/rest';
import {DOWNLOAD_TIMEOUT} from '@/constants/network';
import type {UploadAnswer} from '@/platform/http';
import type {FileInfo} from '@/types/file';
import {emptyFunction} from '@/utils/functions';
import {logDebug} from '@/utils/log';

type UploadOptions = {
  onProgress?: (fraction: number, bytesRead: number) => void;
  onComplete?: (answer: UploadAnswer) => void;
  onError?: (error: unknown) => void;
  skipBytes?: number;
  isBookmark?: boolean;
};

// While the server has no client, the functions that build an address give the empty string.

/** Puts the server's URL before a path; any other address stays as it is. */
export function buildAbsoluteUrl(serverUrl: string, path: string): string {
  return NetworkManager.findClient(serverUrl)?.getAbsoluteUrl(path) ?? '';
}

export function buildFileUrl(serverUrl: string, fileId: string, timestamp = 0): string {
  return NetworkManager.findClient(serverUrl)?.getFileUrl(fileId, timestamp) ?? '';
}

export function buildFilePreviewUrl(serverUrl: string, fileId: string, timestamp = 0): string {
  return NetworkManager.findClient(serverUrl)?.getFilePreviewUrl(fileId, timestamp) ?? '';
}

/** Gives the running transfer. Throws when the server has no client. */
export function downloadFile(serverUrl: string, {id = '', size}: FileInfo, destination: string) {
  const client = NetworkManager.getClient(serverUrl);
  return download(client, client.getFileRoute(id), destination, size);
}

/** Gives the running transfer. Throws when the server has no client. */
export function downloadProfileImage(
  serverUrl: string,
  userId: string,
  lastPictureUpdate: number | undefined,
  destination: string,
) {
  const client = NetworkManager.getClient(serverUrl);
  return download(client, client.getProfilePictureUrl(userId, lastPictureUpdate), destination);
}

/** Fails only when the upload cannot start; what happens later reaches the callbacks. */
export function uploadFile(
  serverUrl: string,
  file: Pick<FileInfo, 'localPath'>,
  channelId: string,
  {
    onProgress = emptyFunction,
    onComplete = emptyFunction,
    onError = emptyFunction,
    skipBytes = 0,
    isBookmark,
  }: UploadOptions = {},
): ActionResult<{cancel: () => void}> {
  try {
    const client = NetworkManager.getClient(serverUrl);
    return {cancel: client.uploadAttachment(file, channelId, onProgress, onComplete, onError, skipBytes, isBookmark)};
  } catch (error) {
    logDebug('error on uploadFile', error);
    return {error};
  }
}

export function fetchPublicLink(serverUrl: string, fileId: string) {
  return requestAction('fetchPublicLink', serverUrl, (client) => client.getFilePublicLink(fileId));
}

function download(client: Client, path: string, destination: string, size?: number) {
  return client.apiClient.download(path, destination.replace('file://', ''), {
    headers: client.getRequestHeaders('GET'),
    timeoutInterval: DOWNLOAD_TIMEOUT,
    size,
  });
}
