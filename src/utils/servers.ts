import type {IntlShape} from 'react-intl';

import {getCollator} from './collator';

type NamedServer = {url: string; displayName: string};

/** Sorts in place. A server without a name of its own stands where its default name would. */
export function sortServersByDisplayName<Server extends NamedServer>(servers: Server[], intl: IntlShape): Server[] {
  const collator = getCollator(intl.locale);
  return servers.sort((one, other) => collator.compare(shownServerName(one, intl), shownServerName(other, intl)));
}

export function shownServerName({url, displayName}: NamedServer, intl: IntlShape): string {
  return displayName === url
    ? intl.formatMessage({id: 'servers.default', defaultMessage: 'Default Server'})
    : displayName;
}
