import type {ServerResponse} from 'node:http';

import mimeTypes from 'mime-db';

import {HEADER_X_VERSION_ID} from '@/constants/headers';

import {toJson} from './json';

/** A whole answer. Whatever else a handler returns goes out as JSON with status 200. */
export class Reply {
  readonly status: number;
  readonly body: unknown;
  readonly headers: Record<string, string>;
  /** The JSON is written when the reply is made, so that no later change gets into it while the answer is held back. */
  private readonly bytes: Buffer;

  constructor(status: number, body?: unknown, headers: Record<string, string> = {}) {
    this.status = status;
    this.body = body;
    this.headers = headers;
    this.bytes = Buffer.isBuffer(body) ? body : Buffer.from(toJson(body));
  }

  send(response: ServerResponse): void {
    response.writeHead(this.status, {
      'Content-Type': 'application/json',
      'Content-Length': this.bytes.length,
      ...this.headers,
    });
    response.end(this.bytes);
  }
}

/** The answer of something that stands before the server, such as a proxy with a login. */
export class ProxyPage extends Reply {
  constructor(status: number, headers = {}) {
    super(status, Buffer.from('<!DOCTYPE html><title>Please log in</title>'), {
      'Content-Type': 'text/html',
      ...headers,
    });
  }

  override send(response: ServerResponse): void {
    response.removeHeader(HEADER_X_VERSION_ID);
    super.send(response);
  }
}

export const OK = {status: 'OK'};

export function created(body: unknown): Reply {
  return new Reply(201, body);
}

export function plainText(status: number, text: string): Reply {
  return new Reply(status, Buffer.from(text), {'Content-Type': 'text/plain; charset=utf-8'});
}

/** Uploaded files have the same origin as the page, so none may ever run as a page itself. */
export function download(bytes: Buffer, mimeType: string, range = ''): Reply {
  const headers = {
    'Accept-Ranges': 'bytes',
    'Cache-Control': 'private, max-age=86400',
    'Content-Security-Policy': 'sandbox',
    'Content-Type': mimeType,
    'X-Content-Type-Options': 'nosniff',
  };
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range) ?? [];
  if (!from) {
    return new Reply(200, bytes, headers);
  }
  const first = Number(from);
  const last = Math.min(to ? Number(to) : Infinity, bytes.length - 1);
  if (first > last) {
    return new Reply(416, undefined, {'Content-Range': `bytes */${bytes.length}`});
  }
  const contentRange = `bytes ${first}-${last}/${bytes.length}`;
  return new Reply(206, bytes.subarray(first, last + 1), {...headers, 'Content-Range': contentRange});
}

// Several types claim some extensions; the later entry wins, which makes "js" text and "mp4" video.
const MIME_TYPES = new Map(
  Object.entries(mimeTypes).flatMap(([type, {extensions = []}]) => extensions.map((name) => [name, type] as const)),
);

export function mimeTypeOf(extension: string): string {
  return MIME_TYPES.get(extension.toLowerCase()) ?? 'application/octet-stream';
}
