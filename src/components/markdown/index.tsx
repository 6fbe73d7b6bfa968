import {Text, type StyleProp, type TextStyle} from 'react-native';

import type {ScreenName} from '@/constants/screens';

type Props = {value: string; baseTextStyle: StyleProp<TextStyle>; location: ScreenName; disableAtMentions?: boolean};

// Not built yet.
export function Markdown({value, baseTextStyle}: Props) {
  return <Text style={baseTextStyle}>{value}</Text>;
}
