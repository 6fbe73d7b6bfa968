import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {ChannelShare} from '@/screens/channel_share';

export default cardRoute<{channelId: string; displayName: string}>({
  title: defineMessage({
    id: 'channel_settings.share_with_connected_workspaces',
    defaultMessage: 'Share with connected workspaces',
  }),
  subtitle: ({displayName}) => displayName,
  screen: ChannelShare,
});
