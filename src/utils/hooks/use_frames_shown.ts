import {useEffect, useState} from 'react';

import {afterFrame} from '@/platform/time';

const LONGEST_FRAME_MS = 500;

/** How many frames have shown the view, up to `most`. Use it to draw slow parts later than the rest. */
export function useFramesShown(most = 1): number {
  const [shown, setShown] = useState(0);
  useEffect(() => {
    if (shown >= most) {
      return undefined;
    }
    const end = () => setShown(shown + 1);
    const frame = afterFrame(end);
    // A page in the background has no frames.
    const timer = setTimeout(end, LONGEST_FRAME_MS);
    return () => {
      frame.cancel();
      clearTimeout(timer);
    };
  }, [shown, most]);
  return shown;
}
