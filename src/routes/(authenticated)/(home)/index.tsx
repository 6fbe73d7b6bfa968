import {Redirect} from 'expo-router';

import {Screens} from '@/constants';
import {getRouterPath} from '@/managers/navigation/paths';

export default function HomeIndex() {
  return <Redirect href={getRouterPath(Screens.CHANNEL_LIST)} />;
}
