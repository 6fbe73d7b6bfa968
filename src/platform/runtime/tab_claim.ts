import {createSignal} from '@/platform/signal';
import {delay} from '@/utils/promises';

// Whoever holds this lock is the app. Another tab can take it away.
const CLAIM = 'app';
// A tab holds this lock until its page has gone. Only then are its databases closed.
const STORAGE = 'app storage';

// After a reload, the page before may hold its locks for a moment longer.
const CLAIM_WAIT_MS = 400;
// A tab that the browser has put to sleep never makes room.
const STORAGE_WAIT_MS = 5000;

const claimLost = createSignal('claim lost');

export const onClaimLost = claimLost.on;

export async function claimApp(options?: {takeOver: boolean}): Promise<boolean> {
  if (!(await (options?.takeOver ? hold(CLAIM, {steal: true}, claimLost.emit) : claimIfFree()))) {
    return false;
  }
  return (await hold(STORAGE, {signal: AbortSignal.timeout(STORAGE_WAIT_MS)})) || hold(STORAGE, {steal: true});
}

/** Asks twice. On a busy device, one request with a time limit could end before the browser has answered at all. */
async function claimIfFree(): Promise<boolean> {
  const claim = () => hold(CLAIM, {ifAvailable: true}, claimLost.emit);
  if (await claim()) {
    return true;
  }
  await delay(CLAIM_WAIT_MS);
  return claim();
}

/** Keeps a lock for the life of the page, and answers whether it got it. */
function hold(name: string, options: LockOptions, onStolen?: () => void): Promise<boolean> {
  return new Promise((resolve) => {
    let isHeld = false;
    navigator.locks
      .request(name, options, (lock) => {
        isHeld = lock !== null;
        resolve(isHeld);
        return isHeld ? new Promise(() => {}) : undefined;
      })
      .catch(() => (isHeld ? onStolen?.() : resolve(false)));
  });
}
