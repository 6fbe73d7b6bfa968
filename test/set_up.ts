// Runs before every suite of unit tests. The library's entry module would load React Native into all of them.
import {configure} from '@testing-library/react-native/build/config';

import {writeLine} from '@/utils/log';

// Its own one second is too short for a real server and database on a busy machine. Only a failing test waits this out.
configure({asyncUtilTimeout: 20_000});

// The console is left to React's warnings. After `startUp` the app's lines are in `testDevice.logs`.
writeLine.fill(() => {});
