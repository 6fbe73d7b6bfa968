import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {ChannelShare} from '@/screens/channel_share';

export default cardRoute<typeof Screens.CHANNEL_SHARE>({
  title: defineMessage({
    id: 'channel_settings.share_with_connected_workspaces',
    defaultMessage: 'Share with connected workspaces',
  }),
  subtitle: ({displayName}) => displayName,
  screen: ChannelShare,
});
