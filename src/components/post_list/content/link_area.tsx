import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import type {StyleProp, ViewStyle} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {useServerUrl} from '@/database/server_context';
import {followLink} from '@/managers/navigation/goto_location';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

type Props = {link: string; style?: StyleProp<ViewStyle>; testID?: string; children: ReactNode};

/** Makes a link of its content. */
export function LinkArea({link, style, ...props}: Props) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const open = usePreventDoubleTap(() => followLink(serverUrl, intl, link));
  return <PressArea {...props} onPress={() => open()} style={usePressableOpacityStyle(style)} />;
}
