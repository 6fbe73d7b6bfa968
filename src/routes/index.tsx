import {useEffect} from 'react';

import {determineInitialRoute} from '@/managers/launch/initial_route';
import {openLaunchRoute} from '@/managers/launch/route';
import {startDetached} from '@/utils/detached';

export default function RootIndex() {
  useEffect(() => startDetached(determineInitialRoute().then(openLaunchRoute), 'Choosing the first screen'), []);
  return null;
}
