import type {UploadAnswer} from '@/platform/http';
import type {FileInfo, FileSearchResults} from '@/types/file';
import type {SearchParams} from '@/types/post';
import {toMilliseconds} from '@/utils/time';

import {ClientBase} from './base';

const UPLOAD_TIMEOUT = toMilliseconds({minutes: 3});

export class ClientFiles extends ClientBase {
  /** Starts the upload, and returns the function that cancels it. */
  uploadAttachment(
    file: Pick<FileInfo, 'localPath'>,
    channelId: string,
    onProgress: (fraction: number, bytesRead: number) => void,
    onComplete: (answer: UploadAnswer) => void,
    onError: (error: unknown) => void,
    skipBytes = 0,
    isBookmark = false,
  ): () => void {
    if (!file.localPath) {
      throw new Error('file does not have local path defined');
    }
    const upload = this.apiClient.upload(this.getFilesRoute() + (isBookmark ? '?bookmark=true' : ''), file.localPath, {
      method: 'POST',
      multipart: {data: {channel_id: channelId}},
      headers: this.getRequestHeaders('POST'),
      skipBytes,
      timeoutInterval: UPLOAD_TIMEOUT,
    });
    upload.progress(onProgress).then(onComplete).catch(onError);
    return () => upload.cancel();
  }

  async getFilePublicLink(fileId: string): Promise<{link: string}> {
    return this.get(`${this.getFileRoute(fileId)}/link`);
  }

  /** Without a team id, all teams are searched. */
  async searchFilesWithParams(teamId: string, params: SearchParams): Promise<FileSearchResults> {
    const path = `${teamId ? this.getTeamRoute(teamId) : this.urlVersion}/files/search`;
    const found = await this.post<{file_infos?: FileSearchResults['file_infos'] | null}>(path, params, {
      onlyReads: true,
    });
    return {...found, file_infos: found.file_infos ?? {}};
  }

  async searchFiles(teamId: string, terms: string, isOrSearch: boolean): Promise<FileSearchResults> {
    return this.searchFilesWithParams(teamId, {terms, is_or_search: isOrSearch});
  }

  getFileUrl(fileId: string, cacheBreaker?: number): string {
    return this.fileUrl(fileId, '', cacheBreaker);
  }

  getFileThumbnailUrl(fileId: string, cacheBreaker?: number): string {
    return this.fileUrl(fileId, '/thumbnail', cacheBreaker);
  }

  getFilePreviewUrl(fileId: string, cacheBreaker?: number): string {
    return this.fileUrl(fileId, '/preview', cacheBreaker);
  }

  private fileUrl(fileId: string, form: string, cacheBreaker?: number): string {
    return this.getAbsoluteUrl(this.getFileRoute(fileId) + form + (cacheBreaker ? `?${cacheBreaker}` : ''));
  }
}
