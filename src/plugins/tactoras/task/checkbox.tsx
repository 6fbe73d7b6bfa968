import {StyleSheet, View} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {Loading} from '@/components/states/loading';
import {VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

type Props = {
  /** What the box ticks. Screen readers say it. */
  label: string;
  checked: boolean;
  onPress: () => void;
  disabled?: boolean;
  /** Whether a spinner replaces the box, which keeps the focus. */
  isBusy?: boolean;
  testID?: string;
};

export function Checkbox({label, checked, onPress, disabled = false, isBusy = false, testID}: Props) {
  const styles = getStyles(useTheme());
  const press = usePreventDoubleTap(onPress);
  const box = [styles.box, checked && styles.checked, disabled && (checked ? styles.disabledChecked : styles.disabled)];
  return (
    <TouchFeedback
      role='checkbox'
      aria-checked={checked}
      aria-busy={isBusy}
      accessibilityLabel={label}
      disabled={disabled}
      hitSlop={12}
      onPress={() => !isBusy && press()}
      style={styles.area}
      testID={testID}
    >
      {isBusy ? (
        <Loading size='small' testID='checklist-item-loading' />
      ) : (
        <View style={box}>
          {checked && (
            <VimbraIcon
              name='check'
              size={18}
              style={disabled ? styles.disabledTick : styles.tick}
              testID='check-icon'
            />
          )}
        </View>
      )}
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  area: {width: 20, height: 20, alignItems: 'center', justifyContent: 'center', borderRadius: 3, outlineOffset: 2},
  box: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 3,
    borderColor: changeOpacity(theme.centerChannelColor, 0.6),
    backgroundColor: theme.centerChannelBg,
  },
  checked: {borderColor: theme.buttonBg, backgroundColor: theme.buttonBg},
  disabled: {borderColor: changeOpacity(theme.centerChannelColor, 0.16)},
  disabledChecked: {borderColor: 'transparent', backgroundColor: changeOpacity(theme.centerChannelColor, 0.16)},
  tick: {color: theme.buttonColor},
  disabledTick: {color: theme.centerChannelColor},
}));
