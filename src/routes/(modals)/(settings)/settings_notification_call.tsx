import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {NotificationCall} from '@/screens/settings/notifications/calls';

export default cardRoute({
  title: defineMessage({id: 'notification_settings.call_notification', defaultMessage: 'Call Notifications'}),
  screen: NotificationCall,
});
