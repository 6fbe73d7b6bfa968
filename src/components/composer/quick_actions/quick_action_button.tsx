import {StyleSheet, type StyleProp, type ViewStyle} from 'react-native';

import {TouchFeedback, type TouchFeedbackProps} from '@/components/touch_feedback';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

const ICON_SIZE = 24;

type Props = Pick<TouchFeedbackProps, 'role' | 'aria-checked'> & {
  icon: IconName;
  /** For a screen reader. */
  label: string;
  onPress: () => void;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** One of the icons under the composer's field. */
export function QuickActionButton({icon, label, onPress, disabled, style, testID = '', ...props}: Props) {
  const color = changeOpacity(useTheme().centerChannelColor, disabled ? 0.16 : 0.64);
  return (
    <TouchFeedback
      {...props}
      onPress={onPress}
      disabled={disabled}
      style={[styles.button, style]}
      accessibilityLabel={label}
      testID={disabled ? `${testID}.disabled` : testID}
    >
      <VimbraIcon name={icon} size={ICON_SIZE} color={color} />
    </TouchFeedback>
  );
}

const styles = StyleSheet.create({
  button: {width: 40, flexShrink: 1, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center'},
});
