import {Text, type TextStyle} from 'react-native';

import type {Theme} from '@/constants/themes';

type Props = {value: string; baseStyle: TextStyle; theme: Theme};

// Not built yet.
export function ButtonMarkdownText({value, baseStyle}: Props) {
  return <Text style={baseStyle}>{value}</Text>;
}
