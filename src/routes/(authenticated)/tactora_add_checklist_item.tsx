import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {AddTask} from '@/plugins/tactoras/screens/task_form';

export default cardRoute<typeof Screens.TACTORA_ADD_CHECKLIST_ITEM>({
  title: defineMessage({id: 'tactoras.checklist_item.add.title', defaultMessage: 'New Task'}),
  subtitle: ({subtitle}) => subtitle,
  screen: AddTask,
});
