import type {IntlShape} from 'react-intl';

import {getCollator} from './collator';

type NamedServer = {url: string; displayName: string};

/** Sorts in place. A server without a name of its own stands where its default name would. */
export function sortServersByDisplayName<Server extends NamedServer>(servers: Server[], intl: IntlShape): Server[] {
  const defaultName = intl.formatMessage({id: 'servers.default', defaultMessage: 'Default Server'});
  const nameOf = ({url, displayName}: Server) => (displayName === url ? defaultName : displayName);
  const collator = getCollator(intl.locale);
  return servers.sort((one, other) => collator.compare(nameOf(one), nameOf(other)));
}
