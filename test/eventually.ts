// Node's own timer, which a test's fake ones leave alone.
import {setTimeout as pause} from 'node:timers/promises';

const TRIES = 500;

/** Repeats the expectations until they hold, for some five seconds: for what comes over a real socket. */
export async function eventually(check: () => unknown): Promise<void> {
  for (let tries = 1; tries < TRIES; tries++) {
    try {
      await check();
      return;
    } catch {
      await pause(10);
    }
  }
  await check();
}
