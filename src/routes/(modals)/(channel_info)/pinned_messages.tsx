import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {PinnedMessages} from '@/screens/channel_info/pinned_messages';

export default cardRoute<typeof Screens.PINNED_MESSAGES>({
  title: defineMessage({id: 'channel_info.pinned_messages', defaultMessage: 'Pinned Messages'}),
  subtitle: ({displayName}) => displayName,
  screen: PinnedMessages,
});
