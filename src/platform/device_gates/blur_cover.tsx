import {useSyncExternalStore} from 'react';
import {StyleSheet, View} from 'react-native';
import {BehaviorSubject} from 'rxjs';

/** 0 while nothing is covered. */
export const blurStrength = new BehaviorSubject(0);

/** Opaque at any strength: a phone's views cannot be blurred, and nothing behind it must be readable. */
export function BlurCover() {
  const isCovered = useSyncExternalStore(subscribe, () => blurStrength.value > 0);
  return isCovered ? <View style={styles.cover} testID='blur_cover' /> : null;
}

function subscribe(onChange: () => void) {
  const subscription = blurStrength.subscribe(onChange);
  return () => subscription.unsubscribe();
}

const styles = StyleSheet.create({
  cover: {position: 'absolute', inset: 0, backgroundColor: '#8b8f99'},
});
