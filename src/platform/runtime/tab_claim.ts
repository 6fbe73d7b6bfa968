import {createSignal} from '@/platform/signal';

import type {Claim} from '.';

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

export async function claimApp({takeOver, signal = AbortSignal.timeout(CLAIM_WAIT_MS)}: Claim = {}): Promise<boolean> {
  const waiting = new AbortController();
  let isLost = false;
  const claim = (options: LockOptions) =>
    hold(CLAIM, options, () => {
      isLost = true;
      waiting.abort();
      claimLost.emit();
    });
  // The first request has no time limit, which on a busy device could end before the browser has answered at all.
  const isHeld = takeOver ? claim({steal: true}) : (await claim({ifAvailable: true})) || claim({signal});
  if (!(await isHeld)) {
    return false;
  }
  setTimeout(() => waiting.abort(), STORAGE_WAIT_MS);
  const isStorageFree = await hold(STORAGE, {signal: waiting.signal});
  // A third tab may have taken the claim away while the one before was closing its databases.
  return !isLost && (isStorageFree || hold(STORAGE, {steal: true}));
}

/**
 * Keeps a lock for the life of the page, and answers whether it got it. It fails where the browser refuses all storage.
 */
function hold(name: string, options: LockOptions, onStolen?: () => void): Promise<boolean> {
  return new Promise((resolve, reject) => {
    let isHeld = false;
    navigator.locks
      .request(name, options, (lock) => {
        isHeld = lock !== null;
        resolve(isHeld);
        return isHeld ? new Promise(() => {}) : undefined;
      })
      .catch((error: unknown) => {
        if (isHeld) {
          onStolen?.();
        } else if (error instanceof DOMException && error.name === 'SecurityError') {
          reject(error);
        } else {
          // The wait was too long, or another tab has stolen the lock at the same moment.
          resolve(false);
        }
      });
  });
}
