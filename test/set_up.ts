// Runs before every suite of unit tests. The library's entry module would load React Native into all of them.
import {cleanupAsync} from '@testing-library/react-native/build/cleanup';
import {configure} from '@testing-library/react-native/build/config';

import {writeLine} from '@/utils/log';

// Its own one second is too short for a real server and database on a busy machine. Only a failing test waits this out.
configure({asyncUtilTimeout: 20_000});

// Its own clean-up first lets timers run, and those of a list then draw it anew outside `act`.
afterEach(cleanupAsync);

// The console is left to React's warnings. After `startUp` the app's lines are in `testDevice.logs`.
writeLine.fill(() => {});
