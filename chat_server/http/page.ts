import {readFile} from 'node:fs/promises';
import type {IncomingMessage, ServerResponse} from 'node:http';
import {extname, join, posix} from 'node:path';

import {compressed} from './compression';
import {forward} from './proxy';
import {mimeTypeOf, plainText, Reply} from './reply';
import {describeRequest} from './request';

/**
 * Where the browser build comes from: an exported folder, or a running Metro. A careless host answers as many web
 * servers do unless told otherwise: with the page for a missing file, and with nothing about caching. A gateway lets
 * nobody in before a login, for which it has a text of its own. On a line that dies, only the headers of a file arrive.
 */
export type PageSource =
  | {folder: string; isCareless?: boolean; gateway?: string; hasDyingLine?: boolean}
  | {metroUrl: string};

type PageFile = {name: string; bytes: Buffer};

/** These headers keep other sites from the app's window, and cookies from the hosts of linked pictures. */
const ISOLATION = {'cross-origin-opener-policy': 'same-origin', 'cross-origin-embedder-policy': 'credentialless'};

/**
 * The README lists all of these headers for whoever deploys the page. WebKit also asks `frame-ancestors` for the frame
 * in which the app shows a PDF.
 */
const PAGE_HEADERS = {
  ...ISOLATION,
  'content-security-policy':
    "script-src 'self' 'wasm-unsafe-eval'; worker-src 'self' blob:; base-uri 'self'; frame-ancestors 'self'",
  'referrer-policy': 'same-origin',
  'x-content-type-options': 'nosniff',
};

const HASHED_NAME = /[-.][0-9a-f]{32}[.@]/;

export async function servePage(
  source: PageSource | undefined,
  message: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  if (!source) {
    return plainText(404, 'This practice server was started without a page.').send(response);
  }
  if ('metroUrl' in source) {
    return forward(source.metroUrl, message, response, {headers: ISOLATION});
  }
  if (source.gateway) {
    return plainText(403, source.gateway).send(response);
  }
  const {path, headers} = describeRequest(message);
  // The address of every screen gets the same page. A missing script or picture does not: nobody would find the cause.
  const wantsPage = source.isCareless || !extname(path) || headers.accept?.includes('text/html');
  const file =
    (await readPageFile(source.folder, path)) ?? (wantsPage && (await readPageFile(source.folder, '/index.html')));
  const reply = file ? await fileReply(file, headers['accept-encoding']) : plainText(404, 'There is no such file.');
  if (source.isCareless) {
    delete reply.headers['Cache-Control'];
    // Browsers take a file as fresh for a tenth of its age.
    reply.headers['Last-Modified'] = 'Wed, 01 Jan 2020 00:00:00 GMT';
  }
  if (source.hasDyingLine) {
    response.writeHead(reply.status, reply.headers).flushHeaders();
  } else {
    reply.send(response);
  }
}

async function readPageFile(folder: string, path: string): Promise<PageFile | undefined> {
  try {
    // Because the path starts at the root, normalising it leaves no ".." that could lead out of the folder.
    const name = posix.normalize(`/${decodeURIComponent(path).replaceAll('\\', '/')}`);
    return {name, bytes: await readFile(join(folder, name))};
  } catch {
    return undefined;
  }
}

async function fileReply({name, bytes}: PageFile, acceptedEncodings = ''): Promise<Reply> {
  const type = mimeTypeOf(extname(name).slice(1));
  const headers = {
    ...PAGE_HEADERS,
    'Cache-Control': HASHED_NAME.test(name) ? 'max-age=31536000, immutable' : 'no-cache',
    'Content-Type': type.startsWith('text/') ? `${type}; charset=utf-8` : type,
    Vary: 'Accept-Encoding',
  };
  return /\bbr\b/.test(acceptedEncodings) && type !== 'image/png'
    ? new Reply(200, await compressed(name, bytes), {...headers, 'Content-Encoding': 'br'})
    : new Reply(200, bytes, headers);
}
