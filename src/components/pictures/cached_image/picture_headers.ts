import {NetworkManager} from '@/client/network_manager';

type Headers = Record<string, string>;

const API_PATH = '/api/v4/';
/** Hands out foreign pictures. */
const PROXY_ROUTE = 'image';
/** What only hands out a file. Others do something when they are asked, and a message can name any address. */
const PICTURE_ROUTE =
  /^(files\/[\w-]+(\/(thumbnail|preview))?|(users|teams|emoji)\/[\w-]+\/image|users\/[\w-]+\/image\/default|image)$/;
/** Fails at once, like any broken picture. */
const NO_PICTURE = 'data:,';

/**
 * The headers with which to load a picture, sound or video: the session goes to the server's own files and nowhere else.
 * Nothing instead of an empty record, with which a browser would need the other host's permission.
 */
export function pictureHeaders(serverUrl: string, uri: string, own?: Headers): Headers | undefined {
  const route = apiRoute(serverUrl, uri);
  const isOurs = route && PICTURE_ROUTE.test(route.path) && route.hasServersOrigin;
  const all = {...(isOurs && sessionHeaders(serverUrl)), ...own};
  const entries = Object.entries(all).filter(([name]) => name.toLowerCase() !== 'accept');
  return entries.length > 0 ? Object.fromEntries(entries) : undefined;
}

/** The address to load. A browser adds its cookies to what lies on the page's host, so other routes are not asked. */
export function pictureAddress(serverUrl: string, uri: string, hasProxy = false): string {
  if (hasProxy && isForeign(serverUrl, uri)) {
    return `${serverUrl.replace(/\/+$/, '')}${API_PATH}${PROXY_ROUTE}?${new URLSearchParams({url: uri})}`;
  }
  const path = apiRoute(serverUrl, uri)?.path;
  // Without a proxy the server sends whoever asks on to the foreign host, where a phone would show its shared secret.
  const isAsked = path === undefined || (path === PROXY_ROUTE ? hasProxy : PICTURE_ROUTE.test(path));
  return isAsked ? uri : NO_PICTURE;
}

/** Whether the address to load depends on the server having a proxy for pictures. */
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

function sessionHeaders(serverUrl: string): Headers {
  try {
    return NetworkManager.getClient(serverUrl).getRequestHeaders('GET');
  } catch {
    // A server that was just signed out of has no client, while its screens still fade.
    return {};
  }
}
