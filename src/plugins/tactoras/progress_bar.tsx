import {StyleSheet, View} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

/** Lies along the lower edge of its parent. `progress` is in percent. The bar of a finished run is grey. */
export function ProgressBar({progress, isActive}: {progress: number; isActive: boolean}) {
  const {onlineIndicator, centerChannelColor} = useTheme();
  const backgroundColor = isActive ? onlineIndicator : changeOpacity(centerChannelColor, 0.4);
  return <View aria-hidden style={[styles.bar, {width: `${progress}%`, backgroundColor}]} />;
}

const styles = StyleSheet.create({bar: {position: 'absolute', left: 0, bottom: 0, height: 2, borderRadius: 1}});
