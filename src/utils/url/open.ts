import type {IntlShape} from 'react-intl';

import {showAlert} from '@/platform/alerts';
import {links} from '@/platform/links';

import {emptyFunction} from '../functions';
import {getIntlShape} from '../intl';
import {shownAddress} from './parse';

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
  opening
    .then((isOpen) => (isOpen ? onSuccess() : askToOpen(url, () => tryOpenURL(url, onError, onSuccess))))
    .catch(onError);
}

/** For an address that comes with a server's answer: by then, the browser has forgotten the press that asked for it. */
function askToOpen(url: string, open: () => void) {
  const {formatMessage} = getIntlShape();
  showAlert(
    formatMessage({id: 'mobile.link.open_question', defaultMessage: 'Open this page?'}),
    shownAddress(url),
    [
      {text: formatMessage({id: 'mobile.post.cancel', defaultMessage: 'Cancel'}), style: 'cancel'},
      {text: formatMessage({id: 'mobile.markdown.link.open', defaultMessage: 'Open'}), onPress: open},
    ],
    {cancelable: true},
  );
}

export function onOpenLinkError(intl: IntlShape): void {
  showAlert(
    intl.formatMessage({id: 'mobile.link.error.title', defaultMessage: 'Error'}),
    intl.formatMessage({id: 'mobile.link.error.text', defaultMessage: 'Unable to open the link.'}),
  );
}
