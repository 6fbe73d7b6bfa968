import {useEffect, useEffectEvent, useRef} from 'react';
import {useWindowDimensions, type View} from 'react-native';

import {MAX_SCALE} from '@/constants/gallery';
import {adaptSheet} from '@/platform/sheets';
import {listenToKeysAndWheel} from '@/platform/viewer_input';
import {emptyFunction} from '@/utils/functions';

import {clamp, type Point, settled, zoomAbout} from './geometry';
import {type Motion, setZoom, zoomOf} from './motion';

/** Turns and zooms pages by keys and wheel. The ref is for the outermost view, and keeps the focus in the viewer. */
export function useKeysAndWheel(motion: Motion, isPicture: boolean, turnBy: (step: number) => void) {
  const viewer = useRef<View>(null);
  const window = useWindowDimensions();
  const onArrow = useEffectEvent(turnBy);
  const onZoom = useEffectEvent((factor: number, at: Point) => {
    if (isPicture) {
      const scale = clamp(motion.scale.get() * factor, 1, MAX_SCALE);
      setZoom(motion, settled(zoomAbout(zoomOf(motion), scale, at, window), motion.picture.get(), window));
    }
  });
  useEffect(() => adaptSheet(viewer.current, emptyFunction), []);
  useEffect(() => listenToKeysAndWheel(viewer.current, {onArrow, onZoom}), []);
  return viewer;
}
