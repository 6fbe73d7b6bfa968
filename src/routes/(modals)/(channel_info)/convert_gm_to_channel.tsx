import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {ConvertGMToChannel} from '@/screens/convert_gm_to_channel';

export default cardRoute({
  title: defineMessage({
    id: 'channel_info.convert_gm_to_channel.screen_title',
    defaultMessage: 'Convert to Private Channel',
  }),
  screen: ConvertGMToChannel,
});
