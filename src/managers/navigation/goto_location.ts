import {defineMessages, type IntlShape} from 'react-intl';

import {localAction} from '@/actions/frame';
import {getConfigValue} from '@/database/queries/config';
import {showAlert} from '@/platform/alerts';
import {openLink} from '@/utils/url/open_link';

const messages = defineMessages({
  notFound: {id: 'mobile.server_link.error.text', defaultMessage: 'The link could not be found on this server.'},
  title: {id: 'mobile.server_link.error.title', defaultMessage: 'Link Error'},
});

/** Follows a link: inside the app if it leads to something on the server, else outside. */
export function followLink(serverUrl: string, intl: IntlShape, link: string, onError?: (intl: IntlShape) => void) {
  return localAction('followLink', serverUrl, async ({database}) => {
    await openLink(link, serverUrl, (await getConfigValue(database, 'SiteURL')) ?? '', intl, onError);
    return {};
  });
}

/** Follows the address in the answer to a command or a button. It may be just the path of a page on the server. */
export function handleGotoLocation(serverUrl: string, intl: IntlShape, location: string) {
  const isPath = /^\/(?!\/)/.test(location);
  return followLink(serverUrl, intl, isPath ? serverUrl + location : location, () =>
    showAlert(intl.formatMessage(messages.title), intl.formatMessage(messages.notFound)),
  );
}
