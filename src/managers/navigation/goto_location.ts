import type {IntlShape} from 'react-intl';

import {localAction} from '@/actions/frame';
import {getConfigValue} from '@/database/queries/config';
import {openLink} from '@/utils/url/open_link';

/** Opens what the answer to a command or to a button names: inside the app if it is on the server, else outside. */
export function handleGotoLocation(serverUrl: string, intl: IntlShape, location: string) {
  return localAction('handleGotoLocation', serverUrl, async ({database}) => {
    await openLink(location, serverUrl, (await getConfigValue(database, 'SiteURL')) ?? '', intl);
    return {};
  });
}
