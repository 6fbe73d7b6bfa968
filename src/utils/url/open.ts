import type {IntlShape} from 'react-intl';

import {showAlert} from '@/platform/alerts';
import {links} from '@/platform/links';

import {emptyFunction} from '../functions';

/** False for an address that would run code or open a file of this device, however its scheme is disguised. */
export function isUrlSafe(url: string): boolean {
  const decoded = url.replace(/%u([0-9a-f]{4})|%([0-9a-f]{2})/gi, (_, unit?: string, byte?: string) =>
    String.fromCharCode(parseInt(unit ?? byte ?? '', 16)),
  );
  return !/^(javascript|vbscript|file|data):/i.test(decoded.replace(/[^\w:]/g, ''));
}

/** Hands an address to the system. The only way out of the app, since addresses come from other people. */
export function tryOpenURL(
  url: string,
  onError: (error: unknown) => void = emptyFunction,
  onSuccess: () => void = emptyFunction,
): void {
  const opening = isUrlSafe(url) ? links.open(url) : Promise.reject(new Error('The address is not safe to open'));
  opening.then(onSuccess).catch(onError);
}

export function onOpenLinkError(intl: IntlShape): void {
  showAlert(
    intl.formatMessage({id: 'mobile.link.error.title', defaultMessage: 'Error'}),
    intl.formatMessage({id: 'mobile.link.error.text', defaultMessage: 'Unable to open the link.'}),
  );
}
