import {Easing, useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated';

import {useDidMount} from '@/utils/hooks/use_did_mount';

const ENTRY = {duration: 250, easing: Easing.out(Easing.cubic)};
const SLIDE = 24;

/** Fades and slides a screen's content in, over a background that stands still. */
export function useScreenTransitionAnimation(animated = true) {
  const arrived = useSharedValue(animated ? 0 : 1);
  useDidMount(() => arrived.set(withTiming(1, ENTRY)));
  return useAnimatedStyle(() => ({opacity: arrived.get(), transform: [{translateX: (1 - arrived.get()) * SLIDE}]}));
}
