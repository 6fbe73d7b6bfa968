import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {AdvancedSettings} from '@/screens/settings/advanced';

export default cardRoute({
  title: defineMessage({id: 'settings.advanced_settings', defaultMessage: 'Advanced Settings'}),
  screen: AdvancedSettings,
});
