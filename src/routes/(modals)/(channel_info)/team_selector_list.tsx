import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {TeamSelectorList} from '@/screens/convert_gm_to_channel/team_selector_list';

export default cardRoute({
  title: defineMessage({
    id: 'channel_info.convert_gm_to_channel.screen_title',
    defaultMessage: 'Convert to Private Channel',
  }),
  screen: TeamSelectorList,
});
