export type PageInfo = {title?: string; favicon?: string; image?: string};

// The lengths are limited, because the page can come from anybody.
const TAG = /<(?:meta|link)\s[^<>]{0,2000}>/gi;
const ATTRIBUTE = /\s([\w:-]+)\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s>]+))/g;
const TITLE = /<title[^<>]{0,200}>([^<]{0,2000})/i;

const ENTITIES = new Map(Object.entries({amp: '&', apos: "'", gt: '>', lt: '<', nbsp: ' ', quot: '"'}));
const MAX_CODE_POINT = 0x10ffff;

export function readPageHead(html: string, address: string): PageInfo {
  const tags = Array.from(html.matchAll(TAG), ([tag]) => attributesOf(tag));
  const meta = (name: string) => tags.find((tag) => (tag.get('property') ?? tag.get('name')) === name)?.get('content');
  const icon = tags.find((tag) => /(^|\s)icon(\s|$)/i.test(tag.get('rel') ?? ''))?.get('href');
  const title = meta('og:title') || decodeEntities(html.match(TITLE)?.[1] ?? '');
  return {
    title: title.replace(/\s+/g, ' ').trim() || undefined,
    favicon: webAddress(icon, address),
    image: webAddress(meta('og:image'), address),
  };
}

export function isWebAddress(url: string): boolean {
  return /^https?:\/\//i.test(url);
}

function attributesOf(tag: string): Map<string, string> {
  const attributes = Array.from(tag.matchAll(ATTRIBUTE));
  return new Map(attributes.map(([, name, ...values]) => [name.toLowerCase(), decodeEntities(values.join(''))]));
}

function decodeEntities(text: string): string {
  return text.replace(/&(?:#(\d+|x[\da-f]+)|(\w+));/gi, (whole, digits?: string, name = '') => {
    const codePoint = Number(`0${digits}`);
    return codePoint <= MAX_CODE_POINT ? String.fromCodePoint(codePoint) : (ENTITIES.get(name) ?? whole);
  });
}

/** Every member of a channel will load these pictures, so they are absolute web addresses or nothing. */
function webAddress(reference: string | undefined, base: string): string | undefined {
  try {
    const address = reference ? new URL(reference, base).href : '';
    return isWebAddress(address) ? address : undefined;
  } catch {
    return undefined;
  }
}
