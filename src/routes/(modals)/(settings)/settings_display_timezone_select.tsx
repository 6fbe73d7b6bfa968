import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {SelectTimezones} from '@/screens/settings/display/select_timezone';

export default cardRoute<typeof Screens.SETTINGS_DISPLAY_TIMEZONE_SELECT>({
  title: defineMessage({id: 'settings_display.timezone.select', defaultMessage: 'Select Timezone'}),
  screen: SelectTimezones,
});
