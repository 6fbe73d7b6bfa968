import {LinearGradient} from 'expo-linear-gradient';
import {Image, StyleSheet, View} from 'react-native';

import type {Theme} from '@/constants/themes';
import {changeOpacity, isLight} from '@/theme/colors';
import {makeStyleSheetFromTheme} from '@/theme/styles';

const SCALES = require('../../../assets/images/vesk/fish_scales.png');
const SCALES_TINT = '#25c0d9';

/** Fish scales on the theme's ground. They fade towards the middle, where the text stands. */
export function Background({theme}: {theme: Theme}) {
  const styles = getStyles(theme);
  const clear = changeOpacity(theme.centerChannelBg, 0);
  const veil = changeOpacity(theme.centerChannelBg, 0.9);
  return (
    <View style={[StyleSheet.absoluteFill, styles.ground]} aria-hidden>
      <Image source={SCALES} resizeMode='repeat' tintColor={SCALES_TINT} style={styles.scales} />
      <LinearGradient
        colors={[clear, veil, veil, clear]}
        locations={[0, 0.3, 0.72, 1]}
        style={StyleSheet.absoluteFill}
      />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  ground: {backgroundColor: theme.centerChannelBg, pointerEvents: 'none'},
  scales: {width: '100%', height: '100%', opacity: isLight(theme.centerChannelBg) ? 0.44 : 0.24},
}));
