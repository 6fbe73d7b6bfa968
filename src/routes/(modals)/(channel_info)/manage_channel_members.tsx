import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {ManageChannelMembers} from '@/screens/channel_members/manage_members';

export default cardRoute<typeof Screens.MANAGE_CHANNEL_MEMBERS>({
  title: defineMessage({id: 'channel_info.members', defaultMessage: 'Members'}),
  subtitle: ({displayName}) => displayName,
  screen: ManageChannelMembers,
});
