import {useRef} from 'react';
import {StyleSheet, useWindowDimensions} from 'react-native';
import Animated, {useAnimatedScrollHandler, useSharedValue} from 'react-native-reanimated';
import {SafeAreaView} from 'react-native-safe-area-context';

import {storeOnboardingViewedValue} from '@/actions/local/global';
import {Screens} from '@/constants/screens';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {startDetached} from '@/utils/detached';
import {useBackKey} from '@/utils/hooks/use_back_key';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {SignInBackdrop} from '../sign_in_screen';
import {FooterButtons} from './footer_buttons';
import {Paginator} from './paginator';
import {SlideItem} from './slide_item';
import {LAST_SLIDE_INDEX, SLIDES} from './slides';

/** Four slides about the app, shown once before the first sign-in. */
export function Onboarding(launch: PropsOf<typeof Screens.ONBOARDING>) {
  const {width} = useWindowDimensions();
  const pager = useRef<Animated.ScrollView>(null);
  /** In slides: 1.5 is half-way from the second to the third. */
  const position = useSharedValue(0);
  const followScroll = useAnimatedScrollHandler(({contentOffset}) => position.set(contentOffset.x / width));

  const currentIndex = () => Math.round(position.get());
  const moveToSlide = useLatestCallback((index: number) => pager.current?.scrollTo({x: index * width, animated: true}));

  const keepSlideInView = () => pager.current?.scrollTo({x: currentIndex() * width, animated: false});

  const signIn = usePreventDoubleTap(() => {
    startDetached(storeOnboardingViewedValue(), 'Noting that the onboarding was seen');
    navigateToScreen(Screens.SERVER, launch);
  });
  const goOn = () => (currentIndex() < LAST_SLIDE_INDEX ? moveToSlide(currentIndex() + 1) : signIn());

  useBackKey(() => {
    const index = currentIndex();
    if (index > 0) {
      moveToSlide(index - 1);
    }
    return index > 0;
  });

  return (
    <SignInBackdrop testID='onboarding.screen'>
      <SafeAreaView style={styles.page}>
        <Animated.ScrollView
          ref={pager}
          horizontal
          pagingEnabled
          bounces={false}
          showsHorizontalScrollIndicator={false}
          scrollEventThrottle={16}
          onScroll={followScroll}
          onContentSizeChange={keepSlideInView}
          tabIndex={-1}
        >
          {SLIDES.map((slide, index) => (
            <SlideItem key={slide.title.id} item={slide} index={index} position={position} />
          ))}
        </Animated.ScrollView>
        <Paginator position={position} moveToSlide={moveToSlide} />
        <FooterButtons position={position} nextSlideHandler={goOn} signInHandler={signIn} />
      </SafeAreaView>
    </SignInBackdrop>
  );
}

const styles = StyleSheet.create({page: {flex: 1}});
