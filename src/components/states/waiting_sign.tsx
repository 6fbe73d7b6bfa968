import {StyleSheet, View} from 'react-native';

import {STATUS} from '@/constants/live_region';
import {showsWaiting} from '@/managers/choice';
import {useTheme} from '@/theme/provider';

import {Loading} from './loading';

/** Lies over every page, and shows while a server is asked for what the user wants to open. Presses go through it. */
export function WaitingSign() {
  const theme = useTheme();
  return showsWaiting.useValue() ? (
    <View {...STATUS} style={styles.page}>
      <Loading size='large' containerStyle={[styles.card, {backgroundColor: theme.centerChannelBg}]} />
    </View>
  ) : null;
}

const styles = StyleSheet.create({
  page: {position: 'absolute', inset: 0, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none'},
  card: {padding: 12, borderRadius: 12, boxShadow: '0 4px 16px rgba(0,0,0,0.24)'},
});
