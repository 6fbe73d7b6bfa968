import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {ChannelSettings} from '@/screens/channel_settings';

export default cardRoute<typeof Screens.CHANNEL_SETTINGS>({
  title: defineMessage({id: 'channel_info.channel_settings', defaultMessage: 'Channel Settings'}),
  subtitle: ({subtitle}) => subtitle,
  screen: ChannelSettings,
});
