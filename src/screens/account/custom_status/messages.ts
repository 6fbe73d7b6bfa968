import {defineMessages, type MessageDescriptor} from 'react-intl';

import {CST} from '@/constants/custom_status';
import {secureGetFromRecord} from '@/utils/type_tests';

export const statusMessages = defineMessages({
  title: {id: 'mobile.routes.custom_status', defaultMessage: 'Set a custom status'},
  done: {id: 'mobile.custom_status.modal_confirm', defaultMessage: 'Done'},
  clear: {id: 'custom_status.clear', defaultMessage: 'Clear status'},
  clearAfterTitle: {id: 'mobile.custom_status.clear_after.title', defaultMessage: 'Clear Custom Status After'},
});

/** Another client may know durations that this one has no name for. */
export function durationLabel(duration: string): MessageDescriptor | undefined {
  return secureGetFromRecord(CST, duration);
}
