import {Text, View} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {textSize, typography} from '@/theme/typography';

import {Footer, type FooterProps} from './footer';
import {Label} from './label';
import {Toggle} from './toggle';

type Props = FooterProps & {
  label?: string;
  value: boolean;
  onChange: (value: boolean) => void;
  /** Stands beside the switch. */
  placeholder?: string;
  optional?: boolean;
  testID?: string;
};

export function BoolSetting({label, value, onChange, placeholder, optional, testID, ...footer}: Props) {
  const styles = getStyles(useTheme());
  const toggle = (
    <Toggle
      value={value}
      onValueChange={onChange}
      disabled={footer.disabled}
      accessibilityLabel={label || placeholder}
      testID={testID && `${testID}.toggled.${value}.button`}
    />
  );
  return (
    <View testID={testID}>
      {label ? (
        <Label label={label} optional={optional} testID={testID}>
          {!placeholder && toggle}
        </Label>
      ) : null}
      {(placeholder || !label) && (
        <View style={[styles.row, footer.disabled && styles.disabled]}>
          <Text style={styles.placeholder}>{placeholder}</Text>
          {toggle}
        </View>
      )}
      <Footer {...footer} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
  },
  disabled: {opacity: 0.5},
  placeholder: {
    ...typography('Body', 100),
    ...textSize(15, 20),
    flex: 1,
    color: changeOpacity(theme.centerChannelColor, 0.8),
  },
}));
