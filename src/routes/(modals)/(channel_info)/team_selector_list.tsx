import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {TeamSelectorList} from '@/screens/convert_gm_to_channel/team_selector_list';

export default cardRoute<typeof Screens.TEAM_SELECTOR_LIST>({
  title: defineMessage({
    id: 'channel_info.convert_gm_to_channel.screen_title',
    defaultMessage: 'Convert to Private Channel',
  }),
  screen: TeamSelectorList,
});
