// Runs before every suite of unit tests. The library's entry module would load React Native into all of them.
import {format} from 'node:util';

import {cleanupAsync} from '@testing-library/react-native/build/cleanup';
import {configure} from '@testing-library/react-native/build/config';

import {RETRY_DELAYS} from '@/constants/network';
import {writeLine} from '@/utils/log';

// The default of one second is too short for a real server and database. Only a failing test waits this long.
configure({asyncUtilTimeout: 20_000});

// The library's usual clean-up comes later, and would draw on while the test's server and database end.
afterEach(cleanupAsync);

// A real server and database change what is drawn at any time, as on a device. React need not ask for `act` there.
beforeEach(() => Object.assign(globalThis, {IS_REACT_ACT_ENVIRONMENT: false}));

// React looks at the clock at every step. React Native's preset keeps a record of each look, which filled the memory.
performance.now = Date.now;

// What else React warns of makes the test fail. A suite's own helpers clean up after this `afterEach`.
const warnings: string[] = [];
const expectNoWarnings = () => expect(warnings.splice(0)).toEqual([]);
console.error = (...parts: unknown[]) => warnings.push(format(...parts));
afterEach(expectNoWarnings);
afterAll(expectNoWarnings);

// The app's own lines are not printed. After `startUp` they are in `testDevice.logs`.
writeLine.fill(() => {});

// On a device, a line needs these pauses to recover. Here, they would only make each failed request last for seconds.
RETRY_DELAYS.splice(0, RETRY_DELAYS.length, 10, 20, 40);
