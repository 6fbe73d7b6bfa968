import {registerRootComponent} from 'expo';

import {holdSplash} from '@/platform/runtime';
import {Root} from '@/root';
import {startUp} from '@/start_up';

// Any other build drops this, and with it the handles on the simulated device and on the app.
if (process.env.EXPO_PUBLIC_TEST_DEVICE === '1') {
  // Loaded when a journey first asks for it: a benchmark's start must not wait for what no user has.
  Object.defineProperty(globalThis, 'testDevice', {get: () => require('@/platform/testing').testDevice});
  require('@/test_app').exposeTestApp();
}

startUp();
holdSplash();
registerRootComponent(Root);
