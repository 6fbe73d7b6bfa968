import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {TactoraRun} from '@/plugins/tactoras/screens/run';

export default cardRoute<typeof Screens.TACTORA_RUN>({
  title: defineMessage({id: 'tactoras.tactora_run.title', defaultMessage: 'Tactora checklist'}),
  screen: TactoraRun,
});
