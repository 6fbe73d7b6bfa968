import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {ManageChannelMembers} from '@/screens/channel_members/manage_members';

export default cardRoute<{channelId: string; displayName: string}>({
  title: defineMessage({id: 'channel_info.members', defaultMessage: 'Members'}),
  subtitle: ({displayName}) => displayName,
  screen: ManageChannelMembers,
});
