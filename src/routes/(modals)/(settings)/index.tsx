import {defineMessage} from 'react-intl';

import {modalRoute} from '@/components/navigation_header/modal_route';
import {Settings} from '@/screens/settings';

export default modalRoute({
  title: defineMessage({id: 'mobile.screen.settings', defaultMessage: 'Settings'}),
  screen: Settings,
  closeTestID: 'close.settings.button',
});
