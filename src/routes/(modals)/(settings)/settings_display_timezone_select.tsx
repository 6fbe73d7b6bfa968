import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {SelectTimezones} from '@/screens/settings/display/select_timezone';

export default cardRoute({
  title: defineMessage({id: 'settings_display.timezone.select', defaultMessage: 'Select Timezone'}),
  screen: SelectTimezones,
});
