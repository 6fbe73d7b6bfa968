import type {Target} from '@/platform/router';
import {delay} from '@/utils/promises';

/** What is stored is read within that time. What has to come from the server opens above the home when it comes. */
const LONGEST_WAIT_MS = 1000;

let launch: {above?: Target} | undefined;

/**
 * Does the work and gives the screen that it wants to open above the home, for a launch that opens both in one move.
 * One after the other, each would draw the whole app, which takes a slow phone half a second.
 */
export async function gatherAboveHome(work: () => Promise<unknown>): Promise<Target | undefined> {
  const own: {above?: Target} = {};
  launch = own;
  await Promise.race([work(), delay(LONGEST_WAIT_MS)]);
  launch = undefined;
  return own.above;
}

/** False where the home stands already, or is on its way. */
export function opensWithHome(screen: Target): boolean {
  if (launch) {
    launch.above = screen;
  }
  return launch !== undefined;
}
