import {useEffect, useState} from 'react';

import type {ActionResult} from '@/actions/frame';
import {SECOND} from '@/constants/durations';
import {openServersOnce} from '@/managers/launch/lifecycle';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {DOUBLE_PRESS_MS} from '@/platform/focus';
import {sessionValue} from '@/platform/session_value';
import {type SharedItem, shareEntry} from '@/platform/share_entry';
import {startDetached} from '@/utils/detached';
import {isFailure} from '@/utils/errors';
import {logError, logWarning} from '@/utils/log';
import {delay} from '@/utils/promises';

import {contentOf, type SharedContent} from './content';
import {findFirstPlace, type SharePlace} from './targets';

const LONGEST_WAIT_MS = 5 * SECOND;

/** What the user has made of a share so far. */
export type OpenShare = SharedContent & {
  /** Tells this share from others. */
  key: string;
  /** Only the user changes it. Missing if the share could go nowhere when it came. */
  place?: SharePlace;
};

/** What the user has changed in the share. After a reload, the page gets the share itself as it first came. */
const typed = sessionValue<Pick<OpenShare, 'key' | 'place' | 'text'>>('typed into a share');

/** Call this above all that shows the share: a change of the user's teams or servers may mount that anew. */
export function useOpenShare() {
  const [share, setShare] = useState<OpenShare | 'unreadable'>();
  useEffect(() => {
    let isOpen = true;
    // The time until the first channel says nothing about the app when somebody shares.
    PerformanceMetricsManager.skipLoadMetric();
    startDetached(
      readShare().then((read) => isOpen && setShare(read)),
      'Reading the share',
    );
    return () => {
      isOpen = false;
      // Forgets what was typed, since a further share may hold files of the same names.
      typed.set(undefined);
    };
  }, []);

  useEffect(() => {
    if (share && share !== 'unreadable') {
      const {key, place, text} = share;
      typed.set({key, place, text});
    }
  }, [share]);

  const change = (changes: Partial<OpenShare>) =>
    setShare((before) => (before && before !== 'unreadable' ? {...before, ...changes} : before));
  return {share, change};
}

export function closeShare(): void {
  shareEntry.forget();
  shareEntry.close();
  shareEntry.stepBack();
}

/**
 * Leaves the share. Its page stays for the second half of a double press, which would otherwise fall on the app
 * beneath. It also waits for what is being sent: a phone may end the app once another one is in front, where nobody
 * would see a failure either.
 */
export async function leaveShare(sending?: Promise<ActionResult>): Promise<void> {
  shareEntry.forget();
  const [outcome] = await Promise.all([Promise.race([sending, delay(LONGEST_WAIT_MS)]), delay(DOUBLE_PRESS_MS)]);
  // Another app may have shared something meanwhile.
  if (!shareEntry.isOpen()) {
    shareEntry.close();
    if (!isFailure(outcome)) {
      shareEntry.stepBack();
    }
  }
}

async function readShare(): Promise<OpenShare | 'unreadable'> {
  await openServersOnce().catch((error: unknown) => logError('Sharing without the servers', error));
  try {
    const items = await shareEntry.getSharedData();
    const key = keyOf(items);
    const earlier = typed.get();
    const before = earlier?.key === key ? earlier : undefined;
    return {...contentOf(items), ...before, key, place: before?.place ?? (await findFirstPlace())};
  } catch (error) {
    logWarning('The share could not be read', error);
    return 'unreadable';
  }
}

/** Tells after a reload whether the share is the same. Paths change, because files are copied whenever it is read. */
function keyOf(items: readonly SharedItem[]): string {
  return JSON.stringify(items.map(({value, filename}) => filename ?? value));
}
