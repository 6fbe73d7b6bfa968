import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {Notifications} from '@/screens/settings/notifications';

export default cardRoute({
  title: defineMessage({id: 'settings.notifications', defaultMessage: 'Notifications'}),
  screen: Notifications,
});
