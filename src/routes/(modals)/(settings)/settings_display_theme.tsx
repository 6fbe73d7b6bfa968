import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {DisplayTheme} from '@/screens/settings/display/theme';

export default cardRoute({
  title: defineMessage({id: 'display_settings.theme', defaultMessage: 'Theme'}),
  screen: DisplayTheme,
});
