import {type ReactNode, useState} from 'react';
import {Dimensions, type StyleProp, useWindowDimensions, View, type ViewStyle} from 'react-native';
import Animated from 'react-native-reanimated';

import {CLIPPED, UNCUT} from '@/platform/clipping';
import {device} from '@/platform/device';
import {dropSecondPress} from '@/platform/focus';

import {ShowMoreButton} from './button';
import {useShowMoreAnimatedStyle} from './use_show_more';

type Props = {windowShare: number; highlight?: boolean; style?: StyleProp<ViewStyle>; children: ReactNode};

/** Cuts off content that is higher than about `windowShare` of the window, until the reader opens it. */
export function ShowMore({windowShare, highlight, style, children}: Props) {
  const maxHeight = Math.round(useSteadyHeight() * windowShare + 54);
  const [isOpen, setIsOpen] = useState(false);
  // Only set for content that is too high, so that short messages are not drawn again after their layout.
  const [height, setHeight] = useState<number>();
  const limit = useShowMoreAnimatedStyle(height, maxHeight, isOpen);

  // A browser scrolls to what is cut off when that gets the focus, or is found on the page.
  const revealing = {onScroll: () => setIsOpen(true)};

  function toggle() {
    dropSecondPress();
    setIsOpen(!isOpen);
  }

  return (
    <View>
      <Animated.View {...revealing} style={[height === undefined ? UNCUT : CLIPPED, limit]}>
        <View
          style={style}
          onLayout={({nativeEvent: {layout}}) => setHeight(layout.height > maxHeight ? layout.height : undefined)}
        >
          {children}
        </View>
      </Animated.View>
      {height !== undefined && <ShowMoreButton highlight={highlight} showMore={!isOpen} onPress={toggle} />}
    </View>
  );
}

/** The height without regard to a keyboard, which must not cut off a message anew by making the window smaller. */
function useSteadyHeight() {
  const {height} = useWindowDimensions();
  return device.hasMouse() ? height : Dimensions.get('screen').height;
}
