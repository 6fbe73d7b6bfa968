import {File, UploadType} from 'expo-file-system';

import {HEADER_CACHE_CONTROL} from '@/constants/headers';
import {fileAddress} from '@/platform/files/paths';

import {asTransportError, refusedDownload} from './transport_error';
import type {HttpDriver} from './types';

export const driver: HttpDriver = {
  fetch(input, init) {
    const headers = new Headers(init?.headers);

    // An HTTP client or a proxy may store answers on disk, unless it gets this header.
    headers.set(HEADER_CACHE_CONTROL, 'no-cache, no-store');
    return fetch(input, {...init, headers});
  },
  showsRedirects: true,

  // On a phone, the system unpacks and decodes an answer many times as fast as a script.
  async readText(response, maxBytes) {
    const text = await response.text();
    return {text, isWhole: text.length <= maxBytes};
  },

  // Not `fetch` or `XMLHttpRequest`: both would percent-encode the file's name.
  async upload({url, headers, localPath, fileKey, fields, signal, onProgress}) {
    const task = new File(fileAddress(localPath)).createUploadTask(url, {
      uploadType: UploadType.MULTIPART,
      fieldName: fileKey,
      parameters: fields,
      headers,
      signal,
      onProgress: ({bytesSent, totalBytes}) => onProgress(bytesSent, totalBytes),
    });
    return task.uploadAsync();
  },

  async download({url, headers, localPath, signal, onProgress}) {
    const task = File.createDownloadTask(url, new File(fileAddress(localPath)), {
      headers,
      signal,
      onProgress: ({bytesWritten, totalBytes}) => onProgress(bytesWritten, totalBytes),
    });
    try {
      await task.downloadAsync();
    } catch (error) {
      // The library gives the status of a refused download only in the text of its error.
      const status = asTransportError(error).message.match(/HTTP (\d{3})/)?.[1];
      throw status ? refusedDownload(Number(status)) : error;
    }
  },
};
