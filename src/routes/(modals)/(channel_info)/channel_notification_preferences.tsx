import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {ChannelNotificationPreferences} from '@/screens/channel_notification_preferences';

export default cardRoute<{channelId: string; displayName: string}>({
  title: defineMessage({id: 'channel_info.mobile_notifications', defaultMessage: 'Mobile Notifications'}),
  subtitle: ({displayName}) => displayName,
  screen: ChannelNotificationPreferences,
});
