import {getFileType} from '../file/kinds';
import {isValidUrl} from './parse';

const ADDRESS = /^(https?:\/\/)?([^\s/?#@:]+\.([^\s/?#@:.]{2,}))(?=$|[/?#:])/i;

/** The host that a link leads to when its text is an address of another one. */
export function findOtherHost(label: string, href: string): string | undefined {
  const [, scheme, named, ending] = ADDRESS.exec(label.trim()) ?? [];
  // "notes.txt" and "node.js" are names.
  const isName = !scheme && getFileType({extension: ending}) !== 'other';
  if (!named || isName || !isValidUrl(href) || !URL.canParse(href)) {
    return undefined;
  }
  const shown = hostOf(`https://${named}`);
  const target = hostOf(href);
  return target === shown || target.endsWith(`.${shown}`) ? undefined : target;
}

function hostOf(address: string) {
  return URL.canParse(address) ? new URL(address).hostname.replace(/^www\./, '') : '';
}
