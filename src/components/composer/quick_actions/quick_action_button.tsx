import {memo} from 'react';
import {StyleSheet, type StyleProp, type ViewStyle} from 'react-native';

import {TouchFeedback, type TouchFeedbackProps} from '@/components/press/touch_feedback';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';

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

/** One of the icons under the composer's field. Typing draws it again only when its looks change. */
export function QuickActionButton({onPress, ...props}: Props) {
  return <IconButton {...props} onPress={useLatestCallback(onPress)} />;
}

const IconButton = memo(function IconButton({icon, label, onPress, disabled, style, testID = '', ...props}: Props) {
  const color = changeOpacity(useTheme().centerChannelColor, disabled ? 0.16 : 0.64);
  return (
    <TouchFeedback
      litOnHover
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
});

const styles = StyleSheet.create({
  button: {width: 40, flexShrink: 1, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center'},
});
