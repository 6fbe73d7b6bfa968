import type {Target} from '@/platform/router';
import {delay} from '@/utils/promises';

/** Enough to read what is stored. What has to be fetched from the server opens later, above the home. */
const LONGEST_WAIT_MS = 1000;

let launch: {above?: Target} | undefined;

/**
 * Runs the work and gives the screen that it wants to open. The launch can then open that together with the home. One
 * after the other, each would draw the whole app, which takes a slow phone half a second.
 */
export async function gatherAboveHome(work: () => Promise<unknown>): Promise<Target | undefined> {
  const own: {above?: Target} = {};
  launch = own;
  await Promise.race([work(), delay(LONGEST_WAIT_MS)]);
  launch = undefined;
  return own.above;
}

/** Whether the screen opens together with the home. False when the home is already open, or about to be. */
export function opensWithHome(screen: Target): boolean {
  if (launch) {
    launch.above = screen;
  }
  return launch !== undefined;
}
