import type {IncomingHttpHeaders, IncomingMessage} from 'node:http';

import {HEADER_CONNECTION_ID} from '@/constants/headers';

export type ReceivedRequest = {
  method: string;
  /** Path and query, as they were sent. */
  url: string;
  path: string;
  /** By their names in lower case. */
  headers: IncomingHttpHeaders;
  /** The JSON that was sent, if any. */
  body: unknown;
  bytes: Buffer;
};

export function describeRequest(
  {method = 'GET', url = '/', headers}: Pick<IncomingMessage, 'method' | 'url' | 'headers'>,
  bytes: Buffer = Buffer.alloc(0),
): ReceivedRequest {
  return {method, url, path: url.split('?')[0], headers, body: parseJson(bytes), bytes};
}

/**
 * Returns `undefined` for a body above the limit, but reads to its end: a client that still sends misses the refusal.
 */
export function readBody(message: IncomingMessage, limit = Infinity): Promise<Buffer | undefined> {
  return new Promise((resolve, reject) => {
    const chunks: Buffer[] = [];
    let size = 0;
    message.on('data', (chunk: Buffer) => {
      size += chunk.length;
      if (size <= limit) {
        chunks.push(chunk);
      }
    });
    message.on('end', () => resolve(size > limit ? undefined : Buffer.concat(chunks)));
    message.on('error', reject);
  });
}

export function bearerToken({authorization = ''}: IncomingHttpHeaders): string {
  return /^bearer (.+)$/i.exec(authorization)?.[1] ?? '';
}

export function parseJson(json: Buffer | string): unknown {
  try {
    return JSON.parse(json.toString());
  } catch {
    return undefined;
  }
}

/** The websocket connection of the client that asks. It gets no event about a change that it has made itself. */
export function connectionIdOf({headers}: ReceivedRequest): string {
  return String(headers[HEADER_CONNECTION_ID.toLowerCase()] ?? '');
}
