import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {StartARun} from '@/plugins/tactoras/screens/start_a_run';

export default cardRoute<typeof Screens.TACTORAS_START_A_RUN>({
  title: defineMessage({id: 'tactoras.start_a_run.title', defaultMessage: 'New'}),
  subtitle: ({tactora}) => tactora.title,
  screen: StartARun,
});
