import type {ReactNode} from 'react';
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native';

type Props = {color: string; style?: StyleProp<ViewStyle>; children: ReactNode};

/** A line across the width, with something in its middle. */
export function LinedLabel({color, style, children}: Props) {
  const line = <View style={[styles.line, {backgroundColor: color}]} />;
  return (
    <View style={[styles.row, style]}>
      {line}
      {children}
      {line}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 10},
  line: {flex: 1, height: 1},
});
