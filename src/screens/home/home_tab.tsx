import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';

import {ChannelListScreen} from './channel_list_screen';
import {useHomeScreenEffects} from './effects';

export function HomeTab() {
  useHomeScreenEffects(usePropsFromParams<typeof Screens.CHANNEL_LIST>());
  return <ChannelListScreen />;
}
