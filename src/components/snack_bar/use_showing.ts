import {Gesture} from 'react-native-gesture-handler';
import {useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated';

import {tellingFailure} from '@/managers/snack_bar';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

const FADE_IN_MS = 300;
const SHOWN_MS = 3000;
const HIDE_MS = 200;
const SWIPE = {start: 20, slide: 100};

/** Shows the bar once: it fades in, and leaves after a while, after a swipe down, or when `hide` is called. */
export function useShowing(onGone: () => void) {
  const opacity = useSharedValue(0);
  const slide = useSharedValue(0);
  const timer = useLatestTimer();
  const isLeaving = useSharedValue(false);

  // The action does not wait until the bar has faded out: another notice may take the bar's place before that.
  function hide(action?: () => unknown) {
    if (isLeaving.get()) {
      return;
    }
    isLeaving.set(true);
    startDetached(tellingFailure(action?.()), "The snack bar's action");
    opacity.set(withTiming(0, {duration: HIDE_MS}));
    timer.start(HIDE_MS, onGone);
  }

  const leaveLater = () => !isLeaving.get() && timer.start(SHOWN_MS, () => hide());

  /** While the keyboard focus is on the bar's button, the bar stays. */
  const untilLeft = {onFocus: () => !isLeaving.get() && timer.cancel(), onBlur: leaveLater};

  useDidMount(() => {
    opacity.set(withTiming(1, {duration: FADE_IN_MS}));
    leaveLater();
  });

  const swipe = Gesture.Pan()
    .runOnJS(true)
    .activeOffsetY(SWIPE.start)
    .failOffsetY(-SWIPE.start)
    .onStart(() => {
      slide.set(withTiming(SWIPE.slide, {duration: HIDE_MS}));
      hide();
    });

  const animatedStyle = useAnimatedStyle(() => ({opacity: opacity.get(), transform: [{translateY: slide.get()}]}));
  return {animatedStyle, swipe, hide, untilLeft};
}
