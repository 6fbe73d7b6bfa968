import {Switch, type SwitchProps} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

type Props = Pick<SwitchProps, 'value' | 'onValueChange' | 'disabled' | 'testID'> & {
  accessibilityLabel: string | undefined;
};

/** A switch in the theme's colours. */
export function Toggle({value = false, ...props}: Props) {
  const theme = useTheme();
  const colors = {
    trackColor: {true: changeOpacity(theme.buttonBg, 0.32), false: changeOpacity(theme.centerChannelColor, 0.24)},
    thumbColor: value ? theme.buttonBg : '#F3F3F3',
    // In a browser, a switch that is on takes the colour of its thumb from here.
    activeThumbColor: theme.buttonBg,
  };
  return <Switch {...props} {...colors} value={value} accessible />;
}
