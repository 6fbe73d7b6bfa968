import type {Timer} from '@/platform/types';

// `setTimeout` fires at once when it is asked for more, which is about 25 days.
const LONGEST_STEP = 2 ** 31 - 1;

/** A timer of any length. */
export function startTimer(ms: number, run: () => void): Timer {
  let handle: ReturnType<typeof setTimeout>;
  const wait = (rest: number) => {
    handle = rest > LONGEST_STEP ? setTimeout(() => wait(rest - LONGEST_STEP), LONGEST_STEP) : setTimeout(run, rest);
  };
  wait(ms);
  return {cancel: () => clearTimeout(handle)};
}
