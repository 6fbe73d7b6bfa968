import {useEffect, useState} from 'react';
import {Gesture} from 'react-native-gesture-handler';
import {clamp, useSharedValue, withTiming} from 'react-native-reanimated';
import {scheduleOnRN} from 'react-native-worklets';

import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

type Row = {width: number; isOpen: boolean; onOpenChange: (isOpen: boolean) => void};

const SLIDE = {duration: 200};
const FRICTION = 2;
const THRESHOLD = 40;
const DRAG_START = 10;
const CLICK_AFTER_DRAG_MS = 150;

/** `progress` goes from 0 (closed) to 1 (open). It follows the finger during a swipe, and `isOpen` otherwise. */
export function useSwipe({width, isOpen, onOpenChange}: Row) {
  const resting = isOpen ? 1 : 0;
  const progress = useSharedValue(resting);
  const [isDragged, setIsDragged] = useState(false);
  const afterDrag = useLatestTimer();

  useEffect(() => progress.set(withTiming(resting, SLIDE)), [progress, resting]);

  function endDrag(endsOpen: boolean) {
    onOpenChange(endsOpen);
    afterDrag.start(CLICK_AFTER_DRAG_MS, () => setIsDragged(false));
  }

  const pan = Gesture.Pan()
    .activeOffsetX([-DRAG_START, DRAG_START])
    .onStart(() => scheduleOnRN(setIsDragged, true))
    .onUpdate(({translationX}) => progress.set(clamp(resting - translationX / FRICTION / width, 0, 1)))
    .onEnd(({translationX}) => {
      const travel = translationX / FRICTION;
      const endsOpen = isOpen ? travel < THRESHOLD : travel < -THRESHOLD;
      progress.set(withTiming(endsOpen ? 1 : 0, SLIDE));
      scheduleOnRN(endDrag, endsOpen);
    });

  /** In a browser, dragging with the mouse ends in a click, which must not count as a press. */
  const unlessDragged = (press: () => void) => () => {
    if (!isDragged) {
      press();
    }
  };

  return {pan, progress, unlessDragged};
}
