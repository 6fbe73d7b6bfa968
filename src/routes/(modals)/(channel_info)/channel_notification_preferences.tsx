import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {ChannelNotificationPreferences} from '@/screens/channel_notification_preferences';

export default cardRoute<typeof Screens.CHANNEL_NOTIFICATION_PREFERENCES>({
  title: defineMessage({id: 'channel_info.mobile_notifications', defaultMessage: 'Mobile Notifications'}),
  subtitle: ({displayName}) => displayName,
  screen: ChannelNotificationPreferences,
});
