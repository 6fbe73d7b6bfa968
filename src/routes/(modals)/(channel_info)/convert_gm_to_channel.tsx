import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {ConvertGMToChannel} from '@/screens/convert_gm_to_channel';

export default cardRoute<typeof Screens.CONVERT_GM_TO_CHANNEL>({
  title: defineMessage({
    id: 'channel_info.convert_gm_to_channel.screen_title',
    defaultMessage: 'Convert to Private Channel',
  }),
  screen: ConvertGMToChannel,
});
