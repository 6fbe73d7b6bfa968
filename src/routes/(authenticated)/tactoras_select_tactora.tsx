import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {SelectTactora} from '@/plugins/tactoras/screens/select_tactora';

export default cardRoute<typeof Screens.TACTORAS_SELECT_TACTORA>({
  title: defineMessage({id: 'tactoras.select_tactora.title', defaultMessage: 'New'}),
  subtitle: (_props, intl) =>
    intl.formatMessage({id: 'tactoras.select_tactora.subtitle', defaultMessage: 'Select a tactora'}),
  screen: SelectTactora,
});
