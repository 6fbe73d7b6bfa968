import {useWindowDimensions} from 'react-native';
import {Gesture, type PanGestureHandlerEventPayload} from 'react-native-gesture-handler';
import {useSharedValue, withDecay, withTiming} from 'react-native-reanimated';
import {scheduleOnRN} from 'react-native-worklets';

import {DOUBLE_TAP_SCALE, MAX_SCALE, MIN_SCALE, OVER_SCALE} from '@/constants/gallery';

import {AT_REST, clamp, directionOf, leewayOf, settled, zoomAbout} from './geometry';
import {animateZoom, type Motion, setZoom, TIMING, zoomOf} from './motion';

const PAN_MULTIPLIER = 1.3;
const TAP_SLOP = 16;
/** How long a tap waits for a second one. */
export const SECOND_TAP_MS = 250;
/** Before the first page and after the last one, the pages follow the finger only by this share. */
const END_FRICTION = 0.3;

type Options = {
  index: number;
  count: number;
  /** Whether the page is a picture. Others cannot be zoomed, and handle taps themselves. */
  isPicture: boolean;
  turnTo: (index: number) => void;
  close: () => void;
  toggleBars: () => void;
};

/** What the fingers are doing. It is decided once, and holds until they lift. */
type Purpose = 'undecided' | 'zoom' | 'turn' | 'close';

export function useViewerGestures(motion: Motion, {index, count, isPicture, turnTo, close, toggleBars}: Options) {
  const window = useWindowDimensions();
  const purpose = useSharedValue<Purpose>('undecided');

  function purposeOf({translationX, translationY}: PanGestureHandlerEventPayload): Purpose {
    'worklet';
    if (motion.scale.get() > 1) {
      return 'zoom';
    }
    if (Math.abs(translationX) === Math.abs(translationY)) {
      return 'undecided';
    }
    return Math.abs(translationX) > Math.abs(translationY) ? 'turn' : 'close';
  }

  function settleZoom(velocityX = 0, velocityY = 0) {
    'worklet';
    const now = zoomOf(motion);
    const goal = settled(now, motion.picture.get(), window);
    const leeway = leewayOf(goal.scale, motion.picture.get(), window);
    const glide = (axis: 'x' | 'y', velocity: number) =>
      goal[axis] === now[axis] && leeway[axis] > 0
        ? withDecay({velocity, clamp: [-leeway[axis], leeway[axis]]})
        : withTiming(goal[axis], TIMING);
    setZoom(motion, {scale: withTiming(goal.scale, TIMING), x: glide('x', velocityX), y: glide('y', velocityY)});
  }

  /** Stops a gliding picture, unless it is on its way back into the window. */
  function stopGliding() {
    'worklet';
    const {x, y, scale} = zoomOf(motion);
    const leeway = leewayOf(scale, motion.picture.get(), window);
    if (Math.abs(x) <= leeway.x && Math.abs(y) <= leeway.y) {
      motion.x.set(x);
      motion.y.set(y);
    }
  }

  const pan = Gesture.Pan()
    .minDistance(4)
    .averageTouches(true)
    .onBegin(() => {
      purpose.set('undecided');
      stopGliding();
    })
    .onChange((event) => {
      if (purpose.get() === 'undecided') {
        purpose.set(purposeOf(event));
      }
      if (purpose.get() === 'zoom') {
        motion.x.set(motion.x.get() + event.changeX * PAN_MULTIPLIER);
        motion.y.set(motion.y.get() + event.changeY * PAN_MULTIPLIER);
      } else if (purpose.get() === 'turn') {
        const position = motion.position.get();
        const share = position < 0 || position > count - 1 ? END_FRICTION : 1;
        motion.position.set(position - (share * event.changeX) / window.width);
      } else if (purpose.get() === 'close') {
        motion.pull.set(event.translationY);
      }
    })
    .onEnd(({translationX, translationY, velocityX, velocityY}) => {
      if (purpose.get() === 'zoom') {
        settleZoom(velocityX, velocityY);
      } else if (purpose.get() === 'turn') {
        scheduleOnRN(turnTo, index - directionOf(translationX, velocityX, window.width / 4));
      } else if (directionOf(translationY, velocityY, window.height / 5)) {
        scheduleOnRN(close);
      } else {
        motion.pull.set(withTiming(0, TIMING));
      }
    });

  const pinch = Gesture.Pinch()
    .enabled(isPicture)
    .onStart(() => {
      // Two fingers seldom land together. The first may have begun to turn the page or to close the viewer, which is
      // undone.
      purpose.set('zoom');
      motion.position.set(withTiming(index, TIMING));
      motion.pull.set(withTiming(0, TIMING));
    })
    .onChange(({scaleChange, focalX, focalY}) => {
      const scale = clamp(motion.scale.get() * scaleChange, MIN_SCALE, MAX_SCALE + OVER_SCALE);
      setZoom(motion, zoomAbout(zoomOf(motion), scale, {x: focalX, y: focalY}, window));
    })
    .onEnd(() => settleZoom());

  const doubleTap = Gesture.Tap()
    .enabled(isPicture)
    .numberOfTaps(2)
    .maxDelay(SECOND_TAP_MS)
    .maxDistance(TAP_SLOP)
    .onEnd(({x, y}) => {
      const goal = motion.scale.get() > 1 ? AT_REST : zoomAbout(AT_REST, DOUBLE_TAP_SCALE, {x, y}, window);
      animateZoom(motion, settled(goal, motion.picture.get(), window));
    });

  const tap = Gesture.Tap()
    .enabled(isPicture)
    .maxDistance(TAP_SLOP)
    .onEnd(() => {
      // A pinch ends in a tap, too, which must not toggle the bars.
      if (purpose.get() === 'undecided') {
        scheduleOnRN(toggleBars);
      }
    });

  // In a browser, a pinch that saw only one finger never fails. So the taps must not wait for its failure.
  return Gesture.Simultaneous(pinch, Gesture.Exclusive(pan, doubleTap, tap));
}
