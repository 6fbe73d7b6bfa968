import {StyleSheet, View} from 'react-native';
import {Gesture, GestureDetector} from 'react-native-gesture-handler';

/** Lies behind a page's buttons. Unlike a press, it does not take the end of a mouse's drag for a tap. */
export function TapArea({onTap}: {onTap: () => void}) {
  return (
    <GestureDetector gesture={Gesture.Tap().maxDistance(4).runOnJS(true).onEnd(onTap)}>
      <View collapsable={false} style={StyleSheet.absoluteFill} />
    </GestureDetector>
  );
}
