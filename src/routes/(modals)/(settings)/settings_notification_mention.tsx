import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {NotificationMention} from '@/screens/settings/notifications/mentions';

export default cardRoute<typeof Screens.SETTINGS_NOTIFICATION_MENTION>({
  title: ({title}) => title,
  screen: NotificationMention,
});
