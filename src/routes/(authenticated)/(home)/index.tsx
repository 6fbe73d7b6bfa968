import {Redirect} from 'expo-router';

import {Screens} from '@/constants/screens';
import {propsToParams, usePropsFromParams} from '@/managers/navigation/params';
import {getRouterPath} from '@/managers/navigation/paths';

/** What the launch has handed to the home is meant for its first tab. */
export default function HomeIndex() {
  const params = propsToParams(usePropsFromParams());
  return <Redirect href={{pathname: getRouterPath(Screens.CHANNEL_LIST), params}} />;
}
