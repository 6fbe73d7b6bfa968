import {useEffect} from 'react';

import {parseMarkdown} from '@/components/markdown/parser/parse';
import {inZone, startTimer, whenIdle} from '@/platform/time';
import {getPlainEmojiTables} from '@/utils/emoji/tables';

/**
 * After this time, the work below no longer holds up the start, which has idle moments, too, while it reads the
 * database.
 */
const START_IS_OVER_MS = 1000;

/** Each of these loads its code and builds its tables at the first call. */
const FIRST_CALLS = [
  () => inZone(Date.now(), '').clock(false, 'en'),
  () => parseMarkdown('Some *words* for @all at example.com'),
  getPlainEmojiTables,
];

/** Prepares, while the user looks at the channel list, what the first messages would otherwise wait for. */
export function useWarmUp(): void {
  useEffect(() => {
    const timer = startTimer(START_IS_OVER_MS, () => FIRST_CALLS.forEach((call) => whenIdle(call)));
    return () => timer.cancel();
  }, []);
}
