import {defineMessages, type IntlShape} from 'react-intl';

import {showAlert} from '@/platform/alerts';

import {toTitleCase} from './text';
import {secureGetFromRecord} from './type_tests';

const STATUS_LABELS = defineMessages({
  away: {id: 'mobile.set_status.away', defaultMessage: 'Away'},
  dnd: {id: 'mobile.set_status.dnd', defaultMessage: 'Do Not Disturb'},
  offline: {id: 'mobile.set_status.offline', defaultMessage: 'Offline'},
  online: {id: 'mobile.set_status.online', defaultMessage: 'Online'},
});

/** Asks before another status ends "out of office" and with it the automatic replies. */
export function confirmOutOfOfficeDisabled(intl: IntlShape, status: string, onConfirm: (status: string) => void): void {
  const label = secureGetFromRecord(STATUS_LABELS, status);
  showAlert(
    intl.formatMessage({id: 'mobile.reset_status.title_ooo', defaultMessage: 'Disable "Out Of Office"?'}),
    intl.formatMessage(
      {
        id: 'modal.manual_status.auto_responder.message_',
        defaultMessage: 'Would you like to switch your status to "{status}" and disable Automatic Replies?',
      },
      {status: label ? intl.formatMessage(label) : toTitleCase(status)},
    ),
    [
      {text: intl.formatMessage({id: 'mobile.reset_status.alert_cancel', defaultMessage: 'Cancel'}), style: 'cancel'},
      {
        text: intl.formatMessage({id: 'mobile.reset_status.alert_ok', defaultMessage: 'OK'}),
        onPress: () => onConfirm(status),
      },
    ],
  );
}
