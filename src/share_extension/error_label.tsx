/*
 * Draws an alert icon and a text side by side in the theme's error colour, with the alert role for
 * screen readers.
 */
import {StyleSheet, Text, View} from 'react-native';

import {VimbraIcon} from '@/components/vimbra_icon';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

/** Says why the share cannot be posted as it is. */
export function ErrorLabel({text}: {text: string}) {
  const color = useTheme().errorTextColor;
  return (
    <View style={styles.row} role='alert'>
      <VimbraIcon name='alert-outline' size={12} style={[styles.icon, {color}]} />
      <Text style={[styles.text, {color}]}>{text}</Text>
    </View>
  );
}

/**
 * React Native does not shrink a row's children by default, so flexShrink is what makes a long
 * text wrap.
 */
const styles = StyleSheet.create({
  row: {flexDirection: 'row', gap: 7},
  icon: {lineHeight: 16},
  text: {...typography('Body', 75), flexShrink: 1},
});
