import {HEADER_X_TAVRINELLE_PREAUTH_SECRET} from '@/constants/headers';
import {HTTP_NO_CONTENT} from '@/constants/network';

import {driver} from './driver';
import {TOO_LONG, TransportError} from './transport_error';
import type {HttpAnswer, HttpHeaders} from './types';

/** A later header replaces an earlier one of the same name, in whatever case. */
export function mergeHeaders(...sets: (HttpHeaders | undefined)[]): HttpHeaders {
  const entries = sets.flatMap((headers) => Object.entries(headers ?? {}));
  return Object.fromEntries(entries.map(([name, value]) => [name.toLowerCase(), value]));
}

export function encodeBody(body: unknown): {body?: string; headers?: HttpHeaders} {
  if (body === undefined || typeof body === 'string') {
    return {body};
  }
  return {body: JSON.stringify(body), headers: {'Content-Type': 'application/json'}};
}

/** More than the largest servers send. Longer answers would hold up the app for minutes. */
const MAX_ANSWER_BYTES = 16 * 1024 * 1024;

/**
 * Reads the whole answer. `isWanted` says that the request has asked for something, so that an answer without it has
 * lost it on the way.
 */
export async function readAnswer(response: Response, startTime: number, isWanted = false): Promise<HttpAnswer> {
  const latency = Date.now() - startTime;
  const headers: HttpHeaders = {};
  response.headers.forEach((value, name) => {
    const key = name.toLowerCase();
    headers[key] = Object.hasOwn(headers, key) ? `${headers[key]}, ${value}` : value;
  });

  const {text, isWhole} = await driver.readText(response, MAX_ANSWER_BYTES);
  if (!isWhole) {
    throw new TransportError(TOO_LONG);
  }
  const data = parseBody(text);
  // On a phone, an answer that breaks off looks whole. One that is meant to be empty says so.
  const isEmpty = response.status === HTTP_NO_CONTENT || headers['content-length'] === '0';
  const isBroken = text ? data === text : isWanted && !isEmpty;
  if (response.ok && isBroken && headers['content-type']?.includes('json')) {
    throw new TransportError('The answer is not valid JSON.');
  }

  const compressedSize = Number(headers['content-length'] ?? text.length);
  const size = headers['content-encoding'] ? text.length : compressedSize;
  const metrics = {size, compressedSize, latency, startTime, endTime: Date.now()};
  return {ok: response.ok, code: response.status, data, headers, metrics};
}

/** The value of a JSON text, undefined for an empty body, and any other text as it is. */
export function parseBody(text: string): unknown {
  try {
    return text ? JSON.parse(text) : undefined;
  } catch {
    return text;
  }
}

/**
 * With a shared secret, no redirect may be followed: on the way to another host, the system drops the token, but not
 * the secret.
 */
export function redirectRule(headers?: HeadersInit): RequestRedirect {
  return new Headers(headers).has(HEADER_X_TAVRINELLE_PREAUTH_SECRET) ? 'error' : 'follow';
}
