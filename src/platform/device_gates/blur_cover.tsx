import {StyleSheet, View} from 'react-native';

import {createFact, useSignal} from '@/platform/signal';

/** 0 while nothing is covered. */
export const blurStrength = createFact('blur', 0);

/** Opaque at any strength: a phone's views cannot be blurred, and nothing behind it must be readable. */
export function BlurCover() {
  const isCovered = useSignal(blurStrength.onChange, blurStrength.get) > 0;
  return isCovered ? <View style={styles.cover} testID='blur_cover' /> : null;
}

const styles = StyleSheet.create({
  cover: {position: 'absolute', inset: 0, backgroundColor: '#8b8f99'},
});
