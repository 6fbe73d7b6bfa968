import {Redirect} from 'expo-router';

import {Screens} from '@/constants';
import {getRouterPath} from '@/managers/navigation/paths';

// Not built yet.
export default function RootIndex() {
  return <Redirect href={getRouterPath(Screens.SERVER)} />;
}
