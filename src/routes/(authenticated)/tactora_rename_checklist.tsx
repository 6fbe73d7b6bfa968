import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {RenameChecklist} from '@/plugins/tactoras/screens/rename_checklist';

export default cardRoute<typeof Screens.TACTORA_RENAME_CHECKLIST>({
  title: defineMessage({id: 'tactoras.checklist.rename.title', defaultMessage: 'Rename checklist'}),
  subtitle: ({subtitle}) => subtitle,
  screen: RenameChecklist,
});
