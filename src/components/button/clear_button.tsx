import {StyleSheet} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

type Props = {handlePress: () => void; accessibilityLabel: string; iconName?: IconName; size?: number; testID?: string};

export function ClearButton({handlePress, iconName = 'close-circle', size = 20, ...props}: Props) {
  const color = dimmedColor(useTheme());
  return (
    <TouchFeedback {...props} onPress={usePreventDoubleTap(() => handlePress())} style={styles.button}>
      <VimbraIcon name={iconName} size={size} color={color} />
    </TouchFeedback>
  );
}

const styles = StyleSheet.create({button: {width: 40, height: 40, alignItems: 'center', justifyContent: 'center'}});
