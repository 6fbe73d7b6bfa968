import {parseUrl} from './parse';

/** A parser would read the name in "chat.example:8065" as a scheme. */
const NAME_AND_PORT = /^\s*[\w.-]+:\d+(\/|\s*$)/;

/** The normal form of a server's URL, under which everything of that server is kept: scheme, host and path. */
export function sanitizeUrl(url: string, useHttp = false): string {
  const typed = parseUrl(url);
  const chosen = typed.host && typed.protocol !== 'file:' ? typed : parseUrl(`https://${stripTrailingSlashes(url)}`);
  const protocol = NAME_AND_PORT.test(url) ? '' : typed.protocol;
  const secureProtocol = chosen.protocol === 'http:' ? 'https:' : protocol || 'https:';
  return stripTrailingSlashes(`${useHttp ? 'http:' : secureProtocol}//${chosen.host.toLowerCase()}${chosen.pathname}`);
}

/** Without any space, and without slashes at either end. */
export function stripTrailingSlashes(text = ''): string {
  return text.replaceAll(' ', '').replace(/^\/+|(?<!\/)\/+$/g, '');
}

export function removeProtocol(url = ''): string {
  return url.replace(/^(\w+:)?\/\//, '');
}

/**
 * Whether both lead to the same place. Ignores the schemes, because a link into the app names its server without one.
 */
export function isSameAddress(one?: string, other?: string): boolean {
  const [bareOne, bareOther] = [one, other].map((url) => stripTrailingSlashes(removeProtocol(url)).toLowerCase());
  return bareOne === bareOther;
}

export function normalizeProtocol(url: string): string {
  return url.replace(/^[^:]*:/, (protocol) => protocol.toLowerCase());
}

/** The address that "Copy Link" gives. */
export function channelLink(serverUrl: string, teamName: string, channelName: string): string {
  return `${serverUrl}/${teamName}/channels/${channelName}`;
}
