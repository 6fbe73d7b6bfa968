import {logError} from './log';

/** Lets work run on without waiting for it. A failure is logged; a bare rejection would reach the crash handler. */
export function startDetached(work: Promise<unknown>, label: string): void {
  work.catch((error: unknown) => logError(`${label} failed`, error));
}
