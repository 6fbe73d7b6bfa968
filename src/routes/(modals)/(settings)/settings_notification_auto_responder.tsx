import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {NotificationAutoResponder} from '@/screens/settings/notifications/auto_responder';

export default cardRoute({
  title: defineMessage({id: 'notification_settings.auto_responder', defaultMessage: 'Automatic Replies'}),
  screen: NotificationAutoResponder,
});
