import {type MessageDescriptor, useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';

type Props = {
  iconName: IconName;
  label: MessageDescriptor;
  onPress: () => void;
  size?: number;
  /** When this is set, the button is a switch. */
  isOn?: boolean;
  disabled?: boolean;
  testID?: string;
};

/** A white icon to press. */
export function Action({iconName, label, size = 24, isOn, ...press}: Props) {
  return (
    <PressArea
      {...press}
      accessibilityLabel={useIntl().formatMessage(label)}
      {...(isOn !== undefined && {role: 'switch', 'aria-checked': isOn})}
      hitSlop={4}
      style={usePressableOpacityStyle(styles.button)}
    >
      <VimbraIcon
        name={iconName}
        size={size}
        color={press.disabled || isOn === false ? 'rgba(255, 255, 255, 0.4)' : '#FFF'}
      />
    </PressArea>
  );
}

const styles = StyleSheet.create({
  button: {minWidth: 40, minHeight: 40, alignItems: 'center', justifyContent: 'center'},
});
