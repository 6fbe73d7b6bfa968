import {useEffect, useState} from 'react';

import {afterFrame} from '@/platform/time';

const LONGEST_FRAME_MS = 500;

/** Whether the first drawing has been on the screen, for what takes long to draw and must not hold it up. */
export function useHasShown(): boolean {
  const [hasShown, setHasShown] = useState(false);
  useEffect(() => {
    const end = () => setHasShown(true);
    const frame = afterFrame(end);
    // A page in the background has no frames.
    const timer = setTimeout(end, LONGEST_FRAME_MS);
    return () => {
      frame.cancel();
      clearTimeout(timer);
    };
  }, []);
  return hasShown;
}
