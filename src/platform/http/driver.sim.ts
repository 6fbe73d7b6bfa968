import {files} from '@/platform/files';
import {nameOf} from '@/platform/files/paths';

import {readText} from './read_text';
import {refusedDownload} from './transport_error';
import type {HttpDriver} from './types';

/** Node's own `fetch`. The test environment keeps it under this name, because React Native's preset replaces it. */
declare const nodeFetch: typeof fetch;

const BOUNDARY = 'simulated-device-5f0c2a9e41b7';

export const driver: HttpDriver = {
  fetch: (input, init) => nodeFetch(input, init),
  showsRedirects: true,
  readText,

  async upload({url, headers, localPath, fileKey, fields, signal, onProgress}) {
    const content = await files.readBytes(localPath);
    const fileName = nameOf(localPath).replace(/["\r\n]/g, encodeURIComponent);
    const body = Buffer.concat([
      ...Object.entries(fields).flatMap(([name, value]) => formPart(`name="${name}"`, Buffer.from(value))),
      ...formPart(`name="${fileKey}"; filename="${fileName}"`, content),
      Buffer.from(`--${BOUNDARY}--\r\n`),
    ]);
    const contentType = `multipart/form-data; boundary=${BOUNDARY}`;
    const response = await nodeFetch(url, {
      method: 'POST',
      headers: {...headers, 'content-type': contentType},
      body,
      signal,
    });
    onProgress(content.length, content.length);
    return {status: response.status, body: await response.text()};
  },

  async download({url, headers, localPath, signal, onProgress}) {
    const response = await nodeFetch(url, {headers, signal});
    const content = new Uint8Array(await response.arrayBuffer());
    if (!response.ok) {
      throw refusedDownload(response.status);
    }
    onProgress(content.length, content.length);
    await files.writeBytes(localPath, content);
  },
};

function formPart(disposition: string, content: Uint8Array): Uint8Array[] {
  return [
    Buffer.from(`--${BOUNDARY}\r\nContent-Disposition: form-data; ${disposition}\r\n\r\n`),
    content,
    Buffer.from('\r\n'),
  ];
}
