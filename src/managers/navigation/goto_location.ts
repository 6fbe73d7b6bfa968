import {defineMessages, type IntlShape} from 'react-intl';

import {showAlert} from '@/platform/alerts';
import {openLink} from '@/utils/url/open_link';

const messages = defineMessages({
  notFound: {id: 'mobile.server_link.error.text', defaultMessage: 'The link could not be found on this server.'},
  title: {id: 'mobile.server_link.error.title', defaultMessage: 'Link Error'},
});

/** Follows the address in the answer to a command or a button. It may be just the path of a page on the server. */
export function handleGotoLocation(serverUrl: string, intl: IntlShape, location: string) {
  const isPath = /^\/(?!\/)/.test(location);
  return openLink(isPath ? serverUrl + location : location, serverUrl, intl, () =>
    showAlert(intl.formatMessage(messages.title), intl.formatMessage(messages.notFound)),
  );
}
