import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {DisplayCRT} from '@/screens/settings/display/collapsed_threads';

export default cardRoute({
  title: defineMessage({id: 'display_settings.crt', defaultMessage: 'Collapsed Reply Threads'}),
  screen: DisplayCRT,
});
