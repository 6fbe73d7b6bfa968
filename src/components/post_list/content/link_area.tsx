import type {ReactNode} from 'react';
import type {StyleProp, ViewStyle} from 'react-native';

import {useOpenLink} from '@/components/markdown/inline/link';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

type Props = {
  link: string;
  /** What the post's author calls the link. */
  label?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children: ReactNode;
};

/** Makes a link of its content. */
export function LinkArea({link, label, style, ...props}: Props) {
  const openLink = useOpenLink();
  const open = usePreventDoubleTap(() => openLink(link, label));
  return <PressArea {...props} onPress={() => open()} style={usePressableOpacityStyle(style)} />;
}
