import {defineMessages} from 'react-intl';

/** What both the adding and the editing of a server say. */
export const serverMessages = defineMessages({
  displayName: {id: 'mobile.components.select_server_view.displayName', defaultMessage: 'Display Name'},
  nameTaken: {id: 'mobile.server_name.exists', defaultMessage: 'You are using this name for another server.'},
  unreachable: {id: 'mobile.server_ping_failed', defaultMessage: 'Cannot connect to the server.'},
});
