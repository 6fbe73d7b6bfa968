import {useMemo} from 'react';

import {startDetached} from '@/utils/detached';
import {preventDoubleTap} from '@/utils/functions';

import {useLatestCallback} from './use_latest_callback';

/**
 * Drops the second half of a double press. A request lasts longer: guard it with `useOneAtATime`. What only opens
 * or closes a page, a sheet or a dialog needs no guard: see `platform/focus/double_presses.ts`.
 */
export function usePreventDoubleTap<Args extends unknown[]>(
  handler: (...args: Args) => unknown,
): (...args: Args) => void {
  const handle = useLatestCallback((...args: Args) => startDetached(Promise.resolve(handler(...args)), 'A press'));
  return useMemo(() => preventDoubleTap(handle), [handle]);
}
