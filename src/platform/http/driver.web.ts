import {tree, writeBlob} from '@/platform/files/browser_store';
import {nameOf} from '@/platform/files/paths';

import {CANCELLED, refusedDownload, TransportError} from './transport_error';
import type {FileRequest, HttpDriver} from './types';

// Transfers take `XMLHttpRequest`, since `fetch` tells no progress of an upload.
export const driver: HttpDriver = {
  fetch: (input, init) => fetch(input, {...init, headers: permitted(init?.headers)}),
  showsRedirects: false,

  async upload(request) {
    const form = new FormData();
    Object.entries(request.fields).forEach(([name, value]) => form.append(name, value));
    form.append(request.fileKey, tree.read(request.localPath), nameOf(request.localPath));

    const xhr = new XMLHttpRequest();
    xhr.upload.onprogress = ({loaded, total}) => request.onProgress(loaded, total);
    await send(xhr, request, form);
    return {status: xhr.status, body: xhr.responseText};
  },

  async download(request) {
    const xhr = new XMLHttpRequest();
    xhr.responseType = 'blob';
    xhr.onprogress = ({loaded, total}) => request.onProgress(loaded, total);
    await send(xhr, request);
    if (xhr.status < 200 || xhr.status >= 300) {
      throw refusedDownload(xhr.status);
    }
    await writeBlob(request.localPath, xhr.response);
  },
};

function send(xhr: XMLHttpRequest, {url, headers, signal}: FileRequest, form?: FormData): Promise<void> {
  return new Promise((resolve, reject) => {
    xhr.open(form ? 'POST' : 'GET', url);
    permitted(headers).forEach((value, name) => xhr.setRequestHeader(name, value));
    xhr.onload = () => resolve();
    xhr.onerror = () => reject(new TransportError('Network request failed'));
    xhr.onabort = () => reject(new TransportError(CANCELLED));
    signal.addEventListener('abort', () => xhr.abort());
    xhr.send(form);
  });
}

/** The browser sends a user agent of its own, and complains about ours. */
function permitted(headers?: HeadersInit): Headers {
  const others = new Headers(headers);
  others.delete('User-Agent');
  return others;
}
