import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {PinnedMessages} from '@/screens/channel_info/pinned_messages';

export default cardRoute<{channelId: string; displayName: string}>({
  title: defineMessage({id: 'channel_info.pinned_messages', defaultMessage: 'Pinned Messages'}),
  subtitle: ({displayName}) => displayName,
  screen: PinnedMessages,
});
