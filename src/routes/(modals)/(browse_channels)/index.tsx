import {defineMessage} from 'react-intl';

import {modalRoute} from '@/components/navigation_header/modal_route';
import {BrowseChannels} from '@/screens/browse_channels';

export default modalRoute({
  title: defineMessage({id: 'browse_channels.title', defaultMessage: 'Browse channels'}),
  screen: BrowseChannels,
  closeTestID: 'close.browse_channels.button',
});
