import {modalRoute} from '@/components/navigation_header/modal_route';
import type {Screens} from '@/constants/screens';
import {CustomStatusClearAfter} from '@/screens/account/custom_status/clear_after';
import {statusMessages} from '@/screens/account/custom_status/messages';

export default modalRoute<typeof Screens.CUSTOM_STATUS_CLEAR_AFTER>({
  title: statusMessages.clearAfterTitle,
  screen: CustomStatusClearAfter,
  closeTestID: 'close.custom_status_clear_after.button',
});
