import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {ComponentLibrary} from '@/screens/component_library';

export default cardRoute({
  title: defineMessage({id: 'settings.advanced_settings.component_library', defaultMessage: 'Component library'}),
  screen: ComponentLibrary,
});
