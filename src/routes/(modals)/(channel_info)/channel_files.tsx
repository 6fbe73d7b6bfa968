import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {ChannelFiles} from '@/screens/channel_info/files';

export default cardRoute<typeof Screens.CHANNEL_FILES>({
  title: defineMessage({id: 'channel_info.channel_files', defaultMessage: 'Files'}),
  subtitle: ({displayName}) => displayName,
  screen: ChannelFiles,
});
