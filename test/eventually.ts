// Node's own timers go on while a test replaces the global ones.
import {setTimeout as pause} from 'node:timers/promises';

const TRIES = 2000;

/** Repeats the expectations until they hold, by default for about twenty seconds. For what comes over a real socket. */
export async function eventually(check: () => unknown, {pauseMs = 10, times = TRIES} = {}): Promise<void> {
  for (let tries = 1; tries < times; tries++) {
    try {
      await check();
      return;
    } catch {
      await pause(pauseMs);
    }
  }
  await check();
}
