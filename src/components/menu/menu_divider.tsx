import {View} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

type Props = {marginTop?: number; marginBottom?: number; marginLeft?: number; marginRight?: number};

/** The line between groups of rows. */
export function MenuDivider({marginTop = 8, marginBottom = 8, marginLeft, marginRight}: Props) {
  const backgroundColor = changeOpacity(useTheme().centerChannelColor, 0.08);
  return <View style={{height: 1, backgroundColor, marginTop, marginBottom, marginLeft, marginRight}} />;
}
