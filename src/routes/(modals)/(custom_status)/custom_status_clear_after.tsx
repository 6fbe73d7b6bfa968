import {cardRoute} from '@/components/navigation_header/card_route';
import {CustomStatusClearAfter} from '@/screens/account/custom_status/clear_after';
import {statusMessages} from '@/screens/account/custom_status/messages';

export default cardRoute({title: statusMessages.clearAfterTitle, screen: CustomStatusClearAfter});
