import {View} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import {Button, type ButtonProps} from '../button';
import type {IconName} from '../vimbra_icon';
import {SHEET_PADDING, useSheetBottomRoom} from './sizes';

type Props = Pick<
  ButtonProps,
  'onPress' | 'iconComponent' | 'isIconOnTheRight' | 'disabled' | 'showLoader' | 'testID'
> & {
  text?: string;
  icon?: IconName;
};

/** The button at a sheet's foot, with the room beneath it. */
export function BottomSheetButton({text = '', icon, ...props}: Props) {
  const theme = useTheme();
  return (
    <View style={[getStyles(theme).foot, {paddingBottom: useSheetBottomRoom()}]}>
      <Button {...props} theme={theme} size='lg' text={text} iconName={icon} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  foot: {
    paddingTop: SHEET_PADDING,
    paddingHorizontal: SHEET_PADDING,
    borderTopWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.08),
    backgroundColor: theme.centerChannelBg,
  },
}));
