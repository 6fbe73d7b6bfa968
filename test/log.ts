import {testDevice} from '@/platform/testing';

/** All that the app has written to its log since `startUp`, as one text to search in. */
export function logged(): string {
  return JSON.stringify(testDevice.logs.lines());
}
