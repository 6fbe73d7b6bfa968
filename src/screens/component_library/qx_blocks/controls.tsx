import type {ReactNode} from 'react';
import {Text, View} from 'react-native';

import {Button} from '@/components/button';
import {Toggle} from '@/components/forms/toggle';
import {useTheme} from '@/theme/provider';

import {getStyles} from './styles';

export function Section({title, isDivided, children}: {title: string; isDivided?: boolean; children: ReactNode}) {
  const styles = getStyles(useTheme());
  return (
    <View role='group' aria-label={title} style={[styles.section, isDivided && styles.divided]}>
      <Text style={styles.heading}>{title}</Text>
      {children}
    </View>
  );
}

type ChoicesProps<Value> = {
  values: readonly Value[];
  labelOf: (value: Value) => string;
  selected?: Value;
  onPress: (value: Value) => void;
};

export function Choices<Value extends string>({values, labelOf, selected, onPress}: ChoicesProps<Value>) {
  return (
    <View style={getStyles(useTheme()).row}>
      {values.map((value) => (
        <Button
          key={value}
          size='xs'
          emphasis={value === selected ? 'primary' : 'tertiary'}
          text={labelOf(value)}
          onPress={() => onPress(value)}
        />
      ))}
    </View>
  );
}

export function SwitchRow({
  label,
  value,
  onChange,
}: {
  label: string;
  value: boolean;
  onChange: (value: boolean) => void;
}) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.row}>
      <Toggle accessibilityLabel={label} value={value} onValueChange={onChange} />
      <Text style={styles.text}>{label}</Text>
    </View>
  );
}
