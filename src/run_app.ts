import {registerRootComponent} from 'expo';

import {holdSplash} from '@/platform/runtime';
import {Root} from '@/root';
import {startUp} from '@/start_up';

// Any other build drops this, and with it the handles on the simulated device and on the app.
if (process.env.EXPO_PUBLIC_TEST_DEVICE === '1') {
  Object.assign(globalThis, {testDevice: require('@/platform/testing').testDevice});
  require('@/test_app').exposeTestApp();
}

startUp();
holdSplash();
registerRootComponent(Root);
