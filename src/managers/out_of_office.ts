import {defineMessages, type IntlShape} from 'react-intl';

import {toTitleCase} from '@/utils/text';
import {secureGetFromRecord} from '@/utils/type_tests';

import {askYesOrNo} from './alerts';

const messages = defineMessages({
  cancel: {id: 'mobile.reset_status.alert_cancel', defaultMessage: 'Cancel'},
  ok: {id: 'mobile.reset_status.alert_ok', defaultMessage: 'OK'},
  title: {id: 'mobile.reset_status.title_ooo', defaultMessage: 'Disable "Out Of Office"?'},
});

const STATUS_LABELS = defineMessages({
  away: {id: 'mobile.set_status.away', defaultMessage: 'Away'},
  dnd: {id: 'mobile.set_status.dnd', defaultMessage: 'Do Not Disturb'},
  offline: {id: 'mobile.set_status.offline', defaultMessage: 'Offline'},
  online: {id: 'mobile.set_status.online', defaultMessage: 'Online'},
});

/** Asks before another status ends "out of office" and with it the automatic replies. */
export function confirmOutOfOfficeDisabled(intl: IntlShape, status: string): Promise<boolean> {
  const label = secureGetFromRecord(STATUS_LABELS, status);
  const question = intl.formatMessage(
    {
      id: 'modal.manual_status.auto_responder.message_',
      defaultMessage: 'Would you like to switch your status to "{status}" and disable Automatic Replies?',
    },
    {status: label ? intl.formatMessage(label) : toTitleCase(status)},
  );
  return askYesOrNo(intl, {title: messages.title, question, no: messages.cancel, yes: messages.ok});
}
