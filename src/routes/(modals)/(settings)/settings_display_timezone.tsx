import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {DisplayTimezone} from '@/screens/settings/display/timezone';

export default cardRoute({
  title: defineMessage({id: 'display_settings.timezone', defaultMessage: 'Timezone'}),
  screen: DisplayTimezone,
});
