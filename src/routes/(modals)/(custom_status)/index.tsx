import {modalRoute} from '@/components/navigation_header/modal_route';
import {CustomStatus} from '@/screens/account/custom_status';
import {statusMessages} from '@/screens/account/custom_status/messages';

export default modalRoute({
  title: statusMessages.title,
  screen: CustomStatus,
  closeTestID: 'close.custom_status.button',
});
