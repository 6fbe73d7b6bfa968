import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {ChannelConfiguration} from '@/screens/channel_settings/configuration';

export default cardRoute<{channelId: string; subtitle: string}>({
  title: defineMessage({id: 'channel_settings.configuration', defaultMessage: 'Configuration'}),
  subtitle: ({subtitle}) => subtitle,
  screen: ChannelConfiguration,
});
