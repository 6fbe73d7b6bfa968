import {useEffect} from 'react';
import {useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated';

import {HOME_TAB_SCREENS, type HomeTab} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {useCurrentScreen} from '@/managers/navigation/store';

export const TAB_SLIDE_MS = 150;

const FIRST_FADE_MS = 350;
const OFFSETS = {left: -25, right: 25};

/** Slides the content of a tab in from the side where the tab stands, but not when a screen above the tab closes. */
export function useTabSlide(tab: HomeTab) {
  const {direction} = usePropsFromParams<HomeTab>();
  const visible = useCurrentScreen() ?? tab;
  const isShown = visible === tab || !HOME_TAB_SCREENS.has(visible);
  const offset = direction ? OFFSETS[direction] : 0;
  const duration = direction ? TAB_SLIDE_MS : FIRST_FADE_MS;
  const presence = useSharedValue(0);

  useEffect(() => {
    presence.set(isShown ? withTiming(1, {duration}) : 0);
  }, [presence, isShown, duration]);

  return useAnimatedStyle(() => ({opacity: presence.get(), transform: [{translateX: (1 - presence.get()) * offset}]}));
}
