import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {ChannelFiles} from '@/screens/channel_info/files';

export default cardRoute<{channelId: string; displayName: string}>({
  title: defineMessage({id: 'channel_info.channel_files', defaultMessage: 'Files'}),
  subtitle: ({displayName}) => displayName,
  screen: ChannelFiles,
});
