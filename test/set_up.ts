// Runs before every suite of unit tests. The library's entry module would load React Native into all of them.
import {cleanupAsync} from '@testing-library/react-native/build/cleanup';
import {configure} from '@testing-library/react-native/build/config';

import {writeLine} from '@/utils/log';

// The default of one second is too short for a real server and database. Only a failing test waits this long.
configure({asyncUtilTimeout: 20_000});

// The library's usual clean-up lets timers run first, and those of a list then draw it again outside `act`.
afterEach(cleanupAsync);

// Only React's warnings are printed. After `startUp` the app's lines are in `testDevice.logs`.
writeLine.fill(() => {});
