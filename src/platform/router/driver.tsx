import {App} from 'expo-router/build/qualified-entry';
import {type GestureResponderEvent, StyleSheet, View} from 'react-native';

import type {RouterDriver} from '.';
import {isStray, rememberPress} from '../focus/double_presses';
import {hooks} from './expo_router';

export const driver: RouterDriver = {
  ...hooks,
  RouterRoot,
  screensSlide: true,
  usePageTitle: () => {},
  usePageCount: () => {},
  layBeside: () => undefined,
};

function RouterRoot() {
  return (
    <View onStartShouldSetResponderCapture={takeStrayPress} style={styles.root}>
      <App />
    </View>
  );
}

/**
 * Takes the second half of a double press: if this answers true, the press goes to this view, and no control in it gets
 * it.
 */
function takeStrayPress({nativeEvent: {pageX: x, pageY: y, timestamp: at}}: GestureResponderEvent): boolean {
  const press = {x, y, at};
  const isTaken = isStray(press);
  if (!isTaken) {
    rememberPress(press);
  }
  return isTaken;
}

const styles = StyleSheet.create({root: {flex: 1}});
