import type {IntlShape} from 'react-intl';

import {matchDeepLink, type ValidDeepLink} from '../deep_links';
import {declareSlot} from '../slot';
import {onOpenLinkError, tryOpenURL} from './open';
import {normalizeProtocol} from './rewrite';

export const handleDeepLink = declareSlot<[link: ValidDeepLink, intl: IntlShape], Promise<{error?: unknown}>>(
  'handleDeepLink',
  async () => ({error: true}),
);

/**
 * Follows a pressed link: inside the app when it leads to something on the server, else outside. That happens at once,
 * since Safari opens a page only right at the press.
 */
export async function openLink(
  link: string,
  serverUrl: string,
  intl: IntlShape,
  onError = onOpenLinkError,
): Promise<void> {
  const url = normalizeProtocol(link);
  if (!url) {
    return;
  }
  const match = matchDeepLink(url, serverUrl);
  if (!match || (await handleDeepLink(match, intl)).error) {
    tryOpenURL(match?.url ?? url, () => onError(intl));
  }
}
