import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {SelectUser} from '@/plugins/tactoras/screens/select_user';

export default cardRoute<typeof Screens.TACTORA_SELECT_USER>({
  title: ({title}) => title,
  subtitle: ({runName}) => runName,
  screen: SelectUser,
});
