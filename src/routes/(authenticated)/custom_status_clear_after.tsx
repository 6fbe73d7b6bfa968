import {modalRoute} from '@/components/navigation_header/modal_route';
import {CustomStatusClearAfter} from '@/screens/account/custom_status/clear_after';
import {statusMessages} from '@/screens/account/custom_status/messages';

export default modalRoute({
  title: statusMessages.clearAfterTitle,
  screen: CustomStatusClearAfter,
  closeTestID: 'close.custom_status_clear_after.button',
});
