import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {ChannelConfiguration} from '@/screens/channel_settings/configuration';

export default cardRoute<typeof Screens.CHANNEL_CONFIGURATION>({
  title: defineMessage({id: 'channel_settings.configuration', defaultMessage: 'Configuration'}),
  subtitle: ({subtitle}) => subtitle,
  screen: ChannelConfiguration,
});
