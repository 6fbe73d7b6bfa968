import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {EditTask} from '@/plugins/tactoras/screens/task_form';

export default cardRoute<typeof Screens.TACTORA_EDIT_CHECKLIST_ITEM>({
  title: defineMessage({id: 'tactoras.checklist_item.edit.title', defaultMessage: 'Edit Task'}),
  subtitle: ({subtitle}) => subtitle,
  screen: EditTask,
});
