import {NetworkManager} from '@/client/network_manager';

type Headers = Record<string, string>;

const API_PATH = '/api/v4/';
/** The server's proxy for pictures of other hosts. */
const PROXY_ROUTE = 'image';
/** Routes that only return a file. A message can name any address, and other routes may do something when asked. */
const PICTURE_ROUTE =
  /^(files\/[\w-]+(\/(thumbnail|preview))?|(users|teams|emoji)\/[\w-]+\/image|users\/[\w-]+\/image\/default|image)$/;
/** An address that fails at once, like any broken picture. */
const NO_PICTURE = 'data:,';

/**
 * The headers for loading a picture, sound or video. The session is sent only for the server's own files. The result is
 * `undefined` instead of an empty record, because with one a browser would need the other host's permission.
 */
export function pictureHeaders(serverUrl: string, uri: string, own?: Headers): Headers | undefined {
  const route = apiRoute(serverUrl, uri);
  const isOurs = route && PICTURE_ROUTE.test(route.path) && route.hasServersOrigin;
  const all = {...(isOurs && sessionHeaders(serverUrl)), ...own};
  const entries = Object.entries(all).filter(([name]) => name.toLowerCase() !== 'accept');
  return entries.length > 0 ? Object.fromEntries(entries) : undefined;
}

/** The address to load. Server routes that give no picture are never loaded: a browser would add its cookies. */
export function pictureAddress(serverUrl: string, uri: string, hasProxy = false): string {
  if (hasProxy && isForeign(serverUrl, uri)) {
    return `${serverUrl.replace(/\/+$/, '')}${API_PATH}${PROXY_ROUTE}?${new URLSearchParams({url: uri})}`;
  }
  const path = apiRoute(serverUrl, uri)?.path;
  // Without a proxy, this route redirects to the foreign host, and a phone would send its shared secret there too.
  const isAsked = path === undefined || (path === PROXY_ROUTE ? hasProxy : PICTURE_ROUTE.test(path));
  return isAsked ? uri : NO_PICTURE;
}

/** Whether `pictureAddress` needs to know if the server has a proxy for pictures. */
export function maybeProxied(serverUrl: string, uri: string): boolean {
  return isForeign(serverUrl, uri) || apiRoute(serverUrl, uri)?.path === PROXY_ROUTE;
}

function isForeign(serverUrl: string, uri: string): boolean {
  return /^https?:/i.test(uri) && hostOf(uri) !== hostOf(serverUrl);
}

function hostOf(address: string) {
  return URL.canParse(address) ? new URL(address).hostname : undefined;
}

function apiRoute(serverUrl: string, uri: string) {
  try {
    const server = new URL(serverUrl);
    const picture = new URL(uri);
    const apiPath = server.pathname.replace(/\/+$/, '') + API_PATH;
    return picture.hostname === server.hostname && picture.pathname.startsWith(apiPath)
      ? {path: picture.pathname.slice(apiPath.length), hasServersOrigin: picture.origin === server.origin}
      : undefined;
  } catch {
    return undefined;
  }
}

/** A server has no client once the user has signed out, but its screens are still fading out. */
function sessionHeaders(serverUrl: string): Headers {
  return NetworkManager.findClient(serverUrl)?.getRequestHeaders('GET') ?? {};
}
