import type {IntlShape} from 'react-intl';

import {matchDeepLink} from '../deep_links';
import {declareSlot} from '../slot';
import {onOpenLinkError, tryOpenURL} from './open';
import {normalizeProtocol} from './rewrite';

type MatchedLink = NonNullable<ReturnType<typeof matchDeepLink>>;

export const handleDeepLink = declareSlot<[link: MatchedLink, intl: IntlShape], Promise<{error?: unknown}>>(
  'handleDeepLink',
  async () => ({error: true}),
);

/** Follows a pressed link: inside the app when it leads to something on the server, else outside. */
export async function openLink(link: string, serverUrl: string, siteUrl: string, intl: IntlShape): Promise<void> {
  const url = normalizeProtocol(link);
  if (!url) {
    return;
  }
  const match = matchDeepLink(url, serverUrl, siteUrl);
  if (!match || (await handleDeepLink(match, intl)).error) {
    tryOpenURL(match?.url ?? url, () => onOpenLinkError(intl));
  }
}
