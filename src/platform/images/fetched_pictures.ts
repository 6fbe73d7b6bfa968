/**
 * What a browser's `img` must not load by itself is fetched once, without cookies, and shown from memory. Once it was
 * shown, the device keeps it as well.
 */

import {DAY, MINUTE, SECOND} from '@/constants/durations';
import {SVG_MARK, SVG_TYPE, svgAddress} from '@/platform/files/browser_store';
import {inAttempts, plainFetch, repeatWhileRefused, unlessSilent} from '@/platform/http';
import {whenIdle} from '@/platform/time';
import {emptyFunction} from '@/utils/functions';
import {fewInTurn} from '@/utils/in_order';
import {logDebug} from '@/utils/log';
import {delay, withTimeLimit} from '@/utils/promises';

import type {PictureAddress} from '.';
import {drop, findKept, keep} from './kept_pictures';

export type PictureFetch = PictureAddress & {isSvg?: boolean};
type FetchedPicture = {address: string; content: Blob; mediaType?: string; keptAt: number};
type Entry = {
  loading: Promise<FetchedPicture>;
  picture?: FetchedPicture;
  cachePath?: string;
  begunAt: number;
  /** One signal for each view that waits for the picture. The view aborts it when it goes. */
  waiting: AbortSignal[];
};

/** For all pictures in memory together. A photo weighs as much as a hundred pictures of people. */
const MAX_BYTES = 50_000_000;
/** A picture that is dropped may just have been given to an `img`. So its address stays valid for this long. */
const LINGER_MS = 10_000;
/**
 * What people attach, and what they link to: only these take turns. All other pictures are small, and a crowd of faces
 * would wait for long.
 */
const HEAVY = /\/api\/v4\/(files|image)\b/;
/** How long a host may take to say whether a kept picture has changed. */
const PATIENCE_MS = 3000;
/** Files and emoji stay as they are, and an address with the time of the last update changes with its picture. */
const UNCHANGING = /\/api\/v4\/(files|emoji)\/|[?&]_=\d/;
/**
 * A browser has six connections to a host. On a slow line, pictures and films would hold them all for so long that
 * sending a message fails. Uploads take two.
 */
const inTurn = fewInTurn(3, 2 * MINUTE);
/** A host can be slow, and on a narrow line a picture waits behind others. But none may hold a connection for good. */
const SILENCES = [10 * SECOND, 30 * SECOND, 90 * SECOND];

/** The pictures by their key, in the order of their last use. */
const entries = new Map<string, Entry>();

export function pictureKey({uri, headers = {}, isSvg = false}: PictureFetch): string {
  return JSON.stringify([uri, isSvg, Object.entries(headers).sort(([a], [b]) => a.localeCompare(b))]);
}

/**
 * Whether the picture is fetched, and not loaded by an `img`. Fetching needs the other host's permission, which a plain
 * `img` does not. But an `img` sends the page's own host its cookies, and with them any message's picture could act
 * there as the user. An SVG file of this device has an address without a type, which an `img` cannot show.
 */
export function needsFetch(request: PictureFetch): boolean {
  return Object.keys(request.headers ?? {}).length > 0 || isLocalSvg(request) || isOnOwnHost(request.uri);
}

export function knownPicture(request: PictureFetch): FetchedPicture | undefined {
  return entries.get(pictureKey(request))?.picture;
}

/** `signal` is aborted when no view needs the picture. Then it may still be fetched, but after those on the screen. */
export async function fetchPicture(request: PictureFetch, signal?: AbortSignal): Promise<FetchedPicture> {
  const key = pictureKey(request);
  const known = entries.get(key);
  const entry = known && !mayHaveChanged(request.uri, known.begunAt) ? known : startLoading(request);
  if (!entry.picture) {
    entry.waiting.push(signal ?? new AbortController().signal);
  }
  entries.delete(key);
  entries.set(key, entry);
  try {
    entry.picture = await entry.loading;
    forgetSome();
    return entry.picture;
  } catch (error) {
    entries.delete(key);
    throw error;
  }
}

/** Keeps a picture that an `img` has shown on the device. Before that, something else may have come in its place. */
export function keepShown(request: PictureFetch): void {
  const {uri, cachePath} = request;
  const picture = knownPicture(request);
  // Keeping a picture again notes that it is still in use, but also makes it count as new. So one that can change is
  // kept only once.
  const isDue = picture && (UNCHANGING.test(uri) ? Date.now() - picture.keptAt > DAY : !picture.keptAt);
  if (cachePath && isDue) {
    picture.keptAt = Date.now();
    whenIdle(() => keep(cachePath, uri, picture.content).catch((error) => logDebug('A picture was not kept', error)));
  }
}

/**
 * Forgets a kept picture that cannot be drawn, so that it is fetched anew the next time: a crash of the device can
 * leave its file spoiled. What came broken from its host, or in a format that no browser draws, would come the same way
 * again.
 */
export function dropBroken(request: PictureFetch, address: unknown): void {
  const {uri, cachePath} = request;
  const key = pictureKey(request);
  const entry = entries.get(key);
  if (cachePath && entry?.picture?.keptAt && entry.picture.address === address) {
    forget(key, entry);
    drop(cachePath, uri).catch((error: unknown) => logDebug('A broken picture was not dropped', error));
  }
}

/** Forgets the pictures of a server, and those whose server is not known. */
export function forgetAllOf(cachePath: string): void {
  for (const [key, entry] of entries) {
    if (entry.cachePath === undefined || entry.cachePath === cachePath) {
      forget(key, entry);
    }
  }
}

/** Makes room by the pictures that were not used for longest. */
function forgetSome() {
  let bytes = [...entries.values()].reduce((sum, {picture}) => sum + (picture?.content.size ?? 0), 0);
  for (const [key, entry] of entries) {
    if (entry.picture && bytes > MAX_BYTES) {
      forget(key, entry);
      bytes -= entry.picture.content.size;
    }
  }
}

function forget(key: string, {loading}: Entry) {
  entries.delete(key);
  loading.then(({address}) => setTimeout(() => URL.revokeObjectURL(address), LINGER_MS)).catch(() => undefined);
}

/** Replaces an older state of the picture, if there is one. */
function startLoading(request: PictureFetch, found?: Promise<Blob>): Entry {
  const key = pictureKey(request);
  const old = entries.get(key);
  if (old) {
    forget(key, old);
  }
  const waiting: AbortSignal[] = [];
  const isWanted = () => waiting.some(({aborted}) => !aborted);
  const loading = load(request, found ?? find(request, isWanted));
  const entry = {loading, cachePath: request.cachePath, begunAt: Date.now(), waiting};
  entries.set(key, entry);
  return entry;
}

function mayHaveChanged(uri: string, since: number): boolean {
  return !UNCHANGING.test(uri) && Date.now() - since > DAY;
}

/** An object URL has the page's origin: opened in a tab of its own, an SVG or HTML file would run script as the app. */
async function load(request: PictureFetch, finding: Promise<Blob>): Promise<FetchedPicture> {
  const content = await finding;
  const found = {content, mediaType: typeOf(content), keptAt: content instanceof File ? content.lastModified : 0};
  if (request.isSvg || isLocalSvg(request)) {
    return {...found, address: await svgAddress(content)};
  }
  const harmlessType = /^image\/\w+$/.test(content.type) ? content.type : 'application/octet-stream';
  return {...found, address: URL.createObjectURL(content.slice(0, content.size, harmlessType))};
}

/**
 * Takes the picture from the device, if it is there and still the same. If its host does not answer soon, also one that
 * may have changed.
 */
async function find(request: PictureFetch, isWanted: () => boolean): Promise<Blob> {
  const {uri, cachePath, isSvg} = request;
  const kept = cachePath && !isSvg ? await findKept(cachePath, uri) : undefined;
  if (kept && !mayHaveChanged(uri, kept.lastModified)) {
    return kept;
  }
  const fetching = inAttempts(SILENCES, (silenceMs) => {
    const begin = () => download(request, silenceMs);
    return HEAVY.test(uri) ? takeTurn(uri, begin, isWanted) : begin();
  });
  if (!kept) {
    return fetching;
  }
  return withTimeLimit(fetching, PATIENCE_MS).catch(() => {
    // An answer that comes later shows the next time, unless the session has ended.
    fetching.then(() => entries.has(pictureKey(request)) && startLoading(request, fetching)).catch(emptyFunction);
    return kept;
  });
}

/** Begins when a connection to the host is free. For heavy things that are fetched to be shown. */
export function takeTurn<T>(uri: string, begin: () => Promise<T>, isWanted?: () => boolean): Promise<T> {
  return inTurn(new URL(uri, location.href).host, begin, isWanted);
}

async function download({uri, headers, isSvg}: PictureFetch, silenceMs: number): Promise<Blob> {
  const content = await unlessSilent(silenceMs, async (signal, noteProgress) => {
    const pause = async (ms: number) => {
      noteProgress();
      await delay(ms);
      noteProgress();
    };
    // Over HTTP/2, a picture of usual priority would hold up the answers to whatever is asked for later, such as a
    // message's.
    const answer = await repeatWhileRefused(() => plainFetch(uri, {headers, priority: 'low', signal}), {pause});
    if (!answer.ok) {
      throw new Error(`A picture was refused with status ${answer.status}`);
    }
    const heard = new TransformStream<Uint8Array, Uint8Array>({
      transform(chunk, next) {
        noteProgress();
        next.enqueue(chunk);
      },
    });
    const type = answer.headers.get('content-type') ?? '';
    return new Response(answer.body?.pipeThrough(heard), {headers: {'content-type': type}}).blob();
  });
  if (typeOf(content) === 'text/html') {
    throw new Error('A page stood in the place of a picture');
  }
  if (typeOf(content) === SVG_TYPE && !isSvg) {
    throw new Error('A drawing stood in the place of a photo');
  }
  return content;
}

function typeOf(content: Blob): string | undefined {
  return content.type.split(';')[0] || undefined;
}

function isLocalSvg({uri, isSvg = false}: PictureFetch): boolean {
  return uri.startsWith('blob:') && (isSvg || uri.endsWith(SVG_MARK));
}

/** Ignores the port, because a browser sends a host's cookies to all of its ports. */
function isOnOwnHost(uri: string): boolean {
  return URL.canParse(uri, location.href) && new URL(uri, location.href).hostname === location.hostname;
}
