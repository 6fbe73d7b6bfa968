import {type ReactNode, useEffect, useState} from 'react';
import {Freeze} from 'react-freeze';
import {StyleSheet, View} from 'react-native';
import Animated, {useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated';
import {scheduleOnRN} from 'react-native-worklets';

const SLIDE = {duration: 250};

type Side = 0 | 1;
type Props = {selected: Side; left: ReactNode; right: ReactNode};

/** Two panes side by side, of which one is visible. The hidden one is not drawn again until it is selected. */
export function SlidingPanes({selected, left, right}: Props) {
  const position = useSharedValue<number>(selected);
  // A frozen pane disappears at once, so a pane is frozen only after it has slid out.
  const [restsOn, setRestsOn] = useState<Side | undefined>(selected);
  if (restsOn !== undefined && restsOn !== selected) {
    setRestsOn(undefined);
  }

  useEffect(() => {
    position.set(withTiming(selected, SLIDE, (hasEnded) => hasEnded && scheduleOnRN(setRestsOn, selected)));
  }, [position, selected]);
  const sliding = useAnimatedStyle(() => ({transform: [{translateX: `${-50 * position.get()}%`}]}));

  return (
    <View style={styles.frame}>
      <Animated.View style={[styles.track, sliding]}>
        <View style={styles.pane}>
          <Freeze freeze={restsOn === 1}>{left}</Freeze>
        </View>
        <View style={styles.pane}>
          <Freeze freeze={restsOn === 0}>{right}</Freeze>
        </View>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {flex: 1, overflow: 'hidden'},
  track: {flex: 1, width: '200%', flexDirection: 'row'},
  pane: {width: '50%'},
});
