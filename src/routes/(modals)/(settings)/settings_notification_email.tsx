import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {NotificationEmail} from '@/screens/settings/notifications/email';

export default cardRoute({
  title: defineMessage({id: 'notification_settings.email', defaultMessage: 'Email Notifications'}),
  screen: NotificationEmail,
});
