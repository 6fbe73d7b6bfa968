/*
 * Drives the managers that may cover the app, and simulates leaving it and the passing of time.
 * After each test the mocks are restored and the managers cleaned up, so no state leaks into the
 * next one.
 */
import {waitFor} from '@testing-library/react-native';

import {ManagedApp} from '@/managers/managed_app';
import {SecurityManager} from '@/managers/security';
import {isCovered} from '@/managers/security/cover';
import {SessionManager} from '@/managers/session';
import {testDevice} from '@/platform/testing';

afterEach(() => {
  jest.restoreAllMocks();
  [ManagedApp, SecurityManager, SessionManager].forEach((manager) => manager.cleanup());
});

/** Starts the gates in the app's order, and returns whether the first screen would be covered. */
export async function startGates(): Promise<boolean> {
  await SecurityManager.init();
  ManagedApp.init();
  SessionManager.init();
  const isCoveredAtFirst = isCovered.get();
  SecurityManager.start();
  return isCoveredAtFirst;
}

export function uncovered(): Promise<void> {
  return waitFor(() => expect(isCovered.get()).toBe(false));
}

export function leaveAppFor(ms: number): void {
  testDevice.appState.set('background');
  passTime(ms);
  testDevice.appState.set('active');
}

export function passTime(ms: number): void {
  // Reads the clock that may already be mocked, so calls add up: from 1000, twice 500 gives 2000.
  // Timers do not advance.
  const later = Date.now() + ms;
  jest.spyOn(Date, 'now').mockReturnValue(later);
}
