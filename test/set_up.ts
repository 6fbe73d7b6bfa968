// Runs before every suite of unit tests. The library's entry module would load React Native into all of them.
import {format} from 'node:util';

import {cleanupAsync} from '@testing-library/react-native/build/cleanup';
import {configure} from '@testing-library/react-native/build/config';

import {writeLine} from '@/utils/log';

// The default of one second is too short for a real server and database. Only a failing test waits this long.
configure({asyncUtilTimeout: 20_000});

// The library's usual clean-up comes later, and would draw on while the test's server and database end.
afterEach(cleanupAsync);

// A real server and database change what is drawn at any time, as on a device. React need not ask for `act` around that.
beforeEach(() => Object.assign(globalThis, {IS_REACT_ACT_ENVIRONMENT: false}));

// What else React warns of makes the test fail.
const warnings: string[] = [];
console.error = (...parts: unknown[]) => warnings.push(format(...parts));
afterEach(() => expect(warnings.splice(0)).toEqual([]));

// The app's own lines are not printed. After `startUp` they are in `testDevice.logs`.
writeLine.fill(() => {});
