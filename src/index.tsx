import '@expo/metro-runtime';
import {registerRootComponent} from 'expo';

import {links} from '@/platform/links';
import {holdSplash} from '@/platform/runtime';
import {Root} from '@/root';
import {startUp} from '@/start_up';

// Any other build drops this, and with it the handle on the simulated device.
if (process.env.EXPO_PUBLIC_TEST_DEVICE === '1') {
  Object.assign(globalThis, {testDevice: require('@/platform/testing').testDevice});
}

if (!links.finishSignInWindow()) {
  startUp();
  holdSplash();
  registerRootComponent(Root);
}
