import {defineMessage} from 'react-intl';

import {modalRoute} from '@/components/navigation_header/modal_route';
import {FindChannels} from '@/screens/find_channels';

export default modalRoute({
  title: defineMessage({id: 'find_channels.title', defaultMessage: 'Find Channels'}),
  screen: FindChannels,
  closeTestID: 'close.find_channels.button',
});
