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
  // Without the look behind, a long address without a colon would be searched anew from each of its letters.
  return /(?<![a-z0-9+.-])([a-z0-9+.-]+):/i.exec(url)?.[1];
}

export function getUrlDomain(url: string): string {
  return unmistakable(parseUrl(url).hostname.toLowerCase()) || url;
}

/** A server's address without its scheme, for whoever must know or decide which server it is. */
export function shownAddress(serverUrl: string): string {
  const {host, pathname} = parseUrl(serverUrl);
  return unmistakable(host) + encodeForeign(pathname.replace(/\/+$/, ''));
}

/**
 * Writes a host as browsers do, so that no foreign letter passes for the one that it looks like. The `URL` of a phone
 * leaves such letters as they are, and none takes the marks that turn a text around.
 */
export function unmistakable(host: string): string {
  const written = host.replace(/^[^:]+/, (name) =>
    URL.canParse(`https://${name}`) ? new URL(`https://${name}`).hostname : name,
  );
  return encodeForeign(written);
}

function encodeForeign(text: string): string {
  return text.replace(/[^ -~\p{Cs}]+/gu, encodeURIComponent);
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
