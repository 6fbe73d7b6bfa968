import {type ReactNode, useEffect, useRef} from 'react';
import {View} from 'react-native';

import type {Theme} from '@/constants/themes';
import {PAGE_COLUMN} from '@/constants/view';
import {device, useIsTablet} from '@/platform/device';
import {holdFocus} from '@/platform/focus';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

/** In a large window a modal floats above the screen that opened it. On a touch screen the keyboard needs that room. */
export function useModalsFloat(): boolean {
  return useIsTablet() && device.hasMouse();
}

/** The same views whether it floats or fills the window, so that what was typed outlasts a change of size. */
export function ModalFrame({children}: {children: ReactNode}) {
  const styles = getStyles(useTheme());
  const floats = useModalsFloat();
  const panel = useRef<View>(null);
  useEffect(() => (floats ? holdFocus(panel.current) : undefined), [floats]);
  return (
    <View style={[styles.fill, floats && styles.backdrop]}>
      <View ref={panel} role={floats ? 'dialog' : undefined} style={[styles.fill, floats && styles.panel]}>
        {children}
      </View>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme: Theme) => ({
  fill: {flex: 1},
  backdrop: {alignItems: 'center', justifyContent: 'center', padding: 32, backgroundColor: 'rgba(0,0,0,0.6)'},
  panel: {
    width: '100%',
    maxWidth: PAGE_COLUMN.maxWidth,
    maxHeight: 860,
    overflow: 'hidden',
    borderRadius: 12,
    backgroundColor: theme.centerChannelBg,
    boxShadow: `0 0 0 1px ${changeOpacity(theme.sidebarText, 0.2)}`,
  },
}));
