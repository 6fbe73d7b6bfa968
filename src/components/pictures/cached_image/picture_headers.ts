import {NetworkManager} from '@/client/network_manager';

type Headers = Record<string, string>;

const API_PATH = '/api/v4/';

/**
 * The headers with which to load a picture, sound or video: the session goes to the server's own API and nowhere else.
 * Nothing instead of an empty record, with which a browser would need the other host's permission.
 */
export function pictureHeaders(serverUrl: string, uri: string, own?: Headers): Headers | undefined {
  const all = {...(isServerApiUrl(serverUrl, uri) && sessionHeaders(serverUrl)), ...own};
  const entries = Object.entries(all).filter(([name]) => name.toLowerCase() !== 'accept');
  return entries.length > 0 ? Object.fromEntries(entries) : undefined;
}

function isServerApiUrl(serverUrl: string, uri: string) {
  try {
    const server = new URL(serverUrl);
    const picture = new URL(uri);
    const apiPath = server.pathname.replace(/\/+$/, '') + API_PATH;
    return picture.origin === server.origin && picture.pathname.startsWith(apiPath);
  } catch {
    return false;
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
