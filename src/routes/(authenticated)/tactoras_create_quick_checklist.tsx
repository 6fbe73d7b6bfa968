import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {CreateQuickChecklist} from '@/plugins/tactoras/screens/create_quick_checklist';

export default cardRoute<typeof Screens.TACTORAS_CREATE_QUICK_CHECKLIST>({
  title: defineMessage({id: 'mobile.tactora.create_checklist', defaultMessage: 'Create Checklist'}),
  screen: CreateQuickChecklist,
});
