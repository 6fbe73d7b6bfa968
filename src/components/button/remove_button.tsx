import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

type Props = {onPress: () => unknown; accessibilityLabel: string; testID?: string};

/** A cross that lies over the top right corner of its parent. */
export function RemoveButton({onPress, accessibilityLabel, testID = 'remove-button'}: Props) {
  const styles = getStyles(useTheme());
  const remove = usePreventDoubleTap(() => onPress());
  return (
    <TouchFeedback
      onPress={remove}
      activeOpacity={0.72}
      hitSlop={10}
      style={styles.disc}
      accessibilityLabel={accessibilityLabel}
      testID={testID}
    >
      <VimbraIcon name='close-circle' size={24} style={styles.icon} />
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  disc: {
    position: 'absolute',
    top: -8,
    right: -10,
    width: 24,
    height: 24,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.centerChannelBg,
  },
  icon: {color: dimmedColor(theme)},
}));
