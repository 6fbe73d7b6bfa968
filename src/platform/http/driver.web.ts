import {keepContent, tree} from '@/platform/files/browser_store';
import {nameOf} from '@/platform/files/paths';

import {readText} from './read_text';
import {CANCELLED, refusedDownload, TransportError} from './transport_error';
import type {FileRequest, HttpDriver} from './types';

export const driver: HttpDriver = {
  fetch: (input, init) => fetch(input, {...init, headers: permitted(init?.headers), cache: 'no-store'}),
  showsRedirects: false,
  readText,

  // Not `fetch`, which does not report the progress of an upload.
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
    const {url, headers, signal, localPath, onProgress} = request;
    // Not `XMLHttpRequest`, which would leave the file in the browser's cache.
    // Over HTTP/2, a file of usual priority would hold up the answers to whatever is asked for later, such as a
    // message's.
    const response = await driver.fetch(url, {headers, signal, credentials: 'omit', priority: 'low'});
    if (!response.ok) {
      throw refusedDownload(response.status);
    }
    const total = Number(response.headers.get('content-length'));
    let loaded = 0;
    const count = new TransformStream<Uint8Array, Uint8Array>({
      transform(chunk, next) {
        loaded += chunk.length;
        onProgress(loaded, total);
        next.enqueue(chunk);
      },
    });
    const type = response.headers.get('content-type') ?? '';
    await keepContent(localPath, new Response(response.body?.pipeThrough(count), {headers: {'content-type': type}}));
  },
};

function send(xhr: XMLHttpRequest, {url, headers, signal}: FileRequest, form: FormData): Promise<void> {
  return new Promise((resolve, reject) => {
    xhr.open('POST', url);
    permitted(headers).forEach((value, name) => xhr.setRequestHeader(name, value));
    xhr.onload = () => resolve();
    xhr.onerror = () => reject(new TransportError('Network request failed'));
    xhr.onabort = () => reject(new TransportError(CANCELLED));
    signal.addEventListener('abort', () => xhr.abort());
    if (signal.aborted) {
      // Cancelled during the pause after a refusal.
      reject(new TransportError(CANCELLED));
    } else {
      xhr.send(form);
    }
  });
}

/** The browser sends a user agent of its own, and complains about ours. */
function permitted(headers?: HeadersInit): Headers {
  const others = new Headers(headers);
  others.delete('User-Agent');
  return others;
}
