import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {DisplayClock} from '@/screens/settings/display/clock';

export default cardRoute({
  title: defineMessage({id: 'display_settings.clockDisplay', defaultMessage: 'Clock Display'}),
  screen: DisplayClock,
});
