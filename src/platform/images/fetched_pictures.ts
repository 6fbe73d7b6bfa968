/** What a browser's `img` must not load by itself is fetched once, without cookies, and shown from memory. */

import {MINUTE} from '@/constants/durations';
import {SVG_MARK, SVG_TYPE, svgAddress} from '@/platform/files/browser_store';
import {plainFetch} from '@/platform/http';
import {fewInTurn} from '@/utils/in_order';

export type PictureFetch = {uri: string; headers?: Record<string, string>; isSvg?: boolean};
type FetchedPicture = {address: string; mediaType?: string; size: number};
type Entry = {
  loading: Promise<FetchedPicture>;
  picture?: FetchedPicture;
  /** Each of those who wait for it has one, and aborts it when it leaves. */
  waiting: AbortSignal[];
};

const MAX_PICTURES = 600;
/** Of all together. A photo weighs as much as a hundred pictures of people. */
const MAX_BYTES = 100_000_000;
/** A picture that is dropped may just have been given to an `img`. So its address stays valid for this long. */
const LINGER_MS = 10_000;
/** What people attach, and what they link to. All other pictures are small, and a crowd of faces would wait for long. */
const HEAVY = /^.*?\/api\/v4\/(files|image)\b/;
/**
 * A browser has six connections to a host. On a slow line, heavy pictures would hold them all for so long that sending a
 * message fails.
 */
const inTurn = fewInTurn(3, MINUTE);

/** In the order of their last use. */
const entries = new Map<string, Entry>();

export function pictureKey({uri, headers = {}, isSvg = false}: PictureFetch): string {
  return JSON.stringify([uri, isSvg, Object.entries(headers).sort(([a], [b]) => a.localeCompare(b))]);
}

/**
 * Fetching needs the other host's permission, which a plain `img` does not. But an `img` sends the page's own host its
 * cookies, and with them any message's picture could act there as the user. A file of this device has no type.
 */
export function needsFetch(request: PictureFetch): boolean {
  return Object.keys(request.headers ?? {}).length > 0 || isLocalSvg(request) || isOnOwnHost(request.uri);
}

export function knownPicture(request: PictureFetch): FetchedPicture | undefined {
  return entries.get(pictureKey(request))?.picture;
}

/** Whoever no longer needs the picture aborts the signal. It may be fetched all the same, but after those on the screen. */
export async function fetchPicture(request: PictureFetch, signal?: AbortSignal): Promise<FetchedPicture> {
  const key = pictureKey(request);
  const entry = entries.get(key) ?? startLoading(request);
  if (!entry.picture) {
    entry.waiting.push(signal ?? new AbortController().signal);
  }
  entries.delete(key);
  entries.set(key, entry);
  forgetAllBut(MAX_PICTURES);
  try {
    entry.picture = await entry.loading;
    forgetAllBut(MAX_PICTURES);
    return entry.picture;
  } catch (error) {
    entries.delete(key);
    throw error;
  }
}

export function forgetAllBut(count: number): void {
  let bytes = [...entries.values()].reduce((sum, {picture}) => sum + (picture?.size ?? 0), 0);
  for (const [key, {loading, picture}] of entries) {
    if (entries.size <= count && bytes <= MAX_BYTES) {
      return;
    }
    entries.delete(key);
    bytes -= picture?.size ?? 0;
    loading.then(({address}) => setTimeout(() => URL.revokeObjectURL(address), LINGER_MS)).catch(() => undefined);
  }
}

function startLoading(request: PictureFetch): Entry {
  const waiting: AbortSignal[] = [];
  const isWanted = () => waiting.some(({aborted}) => !aborted);
  return {loading: download(request, isWanted), waiting};
}

/** An object URL has the page's origin: opened in a tab of its own, an SVG or HTML file would run script as the app. */
async function download(request: PictureFetch, isWanted: () => boolean): Promise<FetchedPicture> {
  const {uri, isSvg} = request;
  const begin = () => load(request);
  const line = HEAVY.exec(uri)?.[0];
  const content = await (line ? inTurn(line, begin, isWanted) : begin());
  const mediaType = content.type.split(';')[0] || undefined;
  if (mediaType === 'text/html') {
    throw new Error('A page stood in the place of a picture');
  }
  if (mediaType === SVG_TYPE && !isSvg) {
    throw new Error('A drawing stood in the place of a photo');
  }
  if (isSvg || isLocalSvg(request)) {
    return {address: await svgAddress(content), mediaType, size: content.size};
  }
  const harmlessType = /^image\/\w+$/.test(content.type) ? content.type : 'application/octet-stream';
  return {address: URL.createObjectURL(content.slice(0, content.size, harmlessType)), mediaType, size: content.size};
}

async function load({uri, headers}: PictureFetch): Promise<Blob> {
  // Over HTTP/2, a picture of usual priority would hold up the answers to whatever is asked for later, such as a message's.
  const answer = await plainFetch(uri, {headers, priority: 'low'});
  if (!answer.ok) {
    throw new Error(`A picture was refused with status ${answer.status}`);
  }
  return answer.blob();
}

function isLocalSvg({uri, isSvg = false}: PictureFetch): boolean {
  return uri.startsWith('blob:') && (isSvg || uri.endsWith(SVG_MARK));
}

/** Ignores the port, because a browser sends a host's cookies to all of its ports. */
function isOnOwnHost(uri: string): boolean {
  return URL.canParse(uri, location.href) && new URL(uri, location.href).hostname === location.hostname;
}
