import {getFileType} from '../file/kinds';

/** A bare name counts only where the text begins with it: sentences are full of "Node.js" and "user.name". */
const BARE_ADDRESS = /^([^\s/?#@:]+\.(\p{L}[^\s/?#@:.]+))(?=$|[/?#:])/u;
const FULL_ADDRESS = /(?:https?:[/\\]+|\bwww\.)([\p{L}\p{N}-]+(?:\.[\p{L}\p{N}-]+)+)/giu;
/** Stands for whichever server a relative address belongs to. */
const SERVER = 'https://server.invalid';
const INVISIBLE = /\p{Default_Ignorable_Code_Point}/gu;

/** The host that a link leads to when its text names the address of another one. */
export function findOtherHost(label: string, href: string): string | undefined {
  const target = hostOf(href);
  const leadsElsewhere = (named: string) => {
    const shown = hostOf(`https://${named}`);
    return target !== shown && !target.endsWith(`.${shown}`);
  };
  return target && namedHosts(label).some(leadsElsewhere) ? target : undefined;
}

function namedHosts(label: string): string[] {
  const text = label.replace(INVISIBLE, '').trim();
  const [, bare, ending] = BARE_ADDRESS.exec(text) ?? [];
  // "notes.txt" and "node.js" are names.
  const isAddress = bare && getFileType({extension: ending}) === 'other';
  return [...(isAddress ? [bare] : []), ...[...text.matchAll(FULL_ADDRESS)].map(([, host]) => host)];
}

/**
 * Parses like a browser, for which "http:/\evil.example" and "//evil.example" are addresses. Empty for a page of the
 * server's own and for anything but web addresses.
 */
function hostOf(address: string): string {
  const url = URL.canParse(address, SERVER) ? new URL(address, SERVER) : undefined;
  return url && url.origin !== SERVER && /^https?:$/.test(url.protocol) ? url.hostname.replace(/^www\./, '') : '';
}
