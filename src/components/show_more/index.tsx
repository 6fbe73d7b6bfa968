import {type ReactNode, useState} from 'react';
import {Dimensions, type StyleProp, useWindowDimensions, View, type ViewStyle} from 'react-native';
import Animated from 'react-native-reanimated';

import {CLIPPED} from '@/platform/clipping';
import {device} from '@/platform/device';

import {ShowMoreButton} from './button';
import {useShowMoreAnimatedStyle} from './use_show_more';

type Props = {windowShare: number; highlight?: boolean; style?: StyleProp<ViewStyle>; children: ReactNode};

/** Cuts off what is higher than about that share of the window, until the reader opens it. */
export function ShowMore({windowShare, highlight, style, children}: Props) {
  const maxHeight = Math.round(useSteadyHeight() * windowShare + 54);
  const [isOpen, setIsOpen] = useState(false);
  // Short messages, which are nearly all, leave it unset and so are not drawn again after their layout.
  const [height, setHeight] = useState<number>();
  const limit = useShowMoreAnimatedStyle(height, maxHeight, isOpen);

  return (
    <View>
      <Animated.View style={[CLIPPED, limit]}>
        <View
          style={style}
          onLayout={({nativeEvent: {layout}}) => setHeight(layout.height > maxHeight ? layout.height : undefined)}
        >
          {children}
        </View>
      </Animated.View>
      {height !== undefined && (
        <ShowMoreButton highlight={highlight} showMore={!isOpen} onPress={() => setIsOpen(!isOpen)} />
      )}
    </View>
  );
}

/** A keyboard on the screen takes its room from the window, which must not fold a message anew. */
function useSteadyHeight() {
  const {height} = useWindowDimensions();
  return device.hasMouse() ? height : Dimensions.get('screen').height;
}
