import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {SelectDate} from '@/plugins/tactoras/screens/select_date';

export default cardRoute<typeof Screens.TACTORAS_SELECT_DATE>({
  title: defineMessage({id: 'tactoras.select_date.title', defaultMessage: 'Due date'}),
  subtitle: ({subtitle}) => subtitle,
  screen: SelectDate,
});
