type UrlParts = {
  /** In lower case, with its colon. */
  protocol: string;
  /** With the port, without user credentials, in the letter case given. */
  host: string;
  hostname: string;
  pathname: string;
  /** With its question mark. */
  search: string;
  hash: string;
};

// A backslash ends the host, as it does in browsers: "https://a.example\@b.example" leads to a.example.
const URL_PARTS = /^([a-z][a-z0-9+.-]*:)?(?:\/\/(?:[^/\\?#]*@)?([^/\\?#]*))?([^?#]*)([^#]*)([^]*)/i;

/** Splits any text, also a relative address, and never throws. A missing part is empty. */
export function parseUrl(url: string): UrlParts {
  const [, protocol = '', host = '', pathname = '', search = '', hash = ''] = URL_PARTS.exec(url.trim()) ?? [];
  return {protocol: protocol.toLowerCase(), host, hostname: host.replace(/:\d*$/, ''), pathname, search, hash};
}

export function isValidUrl(url = ''): boolean {
  return /^https?:\/\//i.test(url);
}

export function isParsableUrl(url: string): boolean {
  return URL.canParse(url);
}

export function getScheme(url: string): string | undefined {
  return /([a-z0-9+.-]+):/i.exec(url)?.[1];
}

export function getUrlDomain(url: string): string {
  return parseUrl(url).hostname.toLowerCase() || url;
}

export function extractFilenameFromUrl(url: string): string {
  const {pathname} = parseUrl(url);
  return pathname.slice(pathname.lastIndexOf('/') + 1);
}

export function safeDecodeURIComponent(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
