import type {LaunchProps} from '@/managers/launch/route';
import {usePropsFromParams} from '@/managers/navigation/params';

import {ChannelListScreen} from './channel_list_screen';
import {useHomeScreenEffects} from './effects';

export function HomeTab() {
  useHomeScreenEffects(usePropsFromParams<Partial<LaunchProps>>());
  return <ChannelListScreen />;
}
