import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {NotificationPush} from '@/screens/settings/notifications/push';

export default cardRoute({
  title: defineMessage({id: 'notification_settings.push_notification', defaultMessage: 'Push Notifications'}),
  screen: NotificationPush,
});
