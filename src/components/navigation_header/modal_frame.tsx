import {type ReactNode, useEffect, useRef, useState} from 'react';
import {View} from 'react-native';

import {Screens} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {PAGE_COLUMN} from '@/constants/view';
import {device, useIsDesk, useIsTablet} from '@/platform/device';
import {holdFocus} from '@/platform/focus';
import {useRouteParams} from '@/platform/router';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import {useBesideHome} from './beside_home';

/** In a large window a modal floats above the screen that opened it. On a touch screen the keyboard needs that room. */
export function useModalsFloat(): boolean {
  return useIsTablet() && device.hasMouse();
}

/**
 * The same views whether it floats, fills the window or lies beside the home, as the channel's info does at a desk, so
 * that what was typed outlasts a change of size.
 */
export function ModalFrame({children}: {children: ReactNode}) {
  const styles = getStyles(useTheme());
  const isDesk = useIsDesk();
  const isBeside = useIsChannelInfo() && isDesk;
  const floats = useModalsFloat() && !isBeside;
  const panel = useRef<View>(null);
  useBesideHome(panel, isBeside);
  useEffect(() => (floats ? holdFocus(panel.current) : undefined), [floats]);
  return (
    <View style={[styles.fill, floats && styles.backdrop]}>
      <View ref={panel} role={floats ? 'dialog' : undefined} style={[styles.fill, floats && styles.panel]}>
        {children}
      </View>
    </View>
  );
}

function useIsChannelInfo() {
  const {screen = ''} = useRouteParams();
  const [firstScreen] = useState(screen);
  return firstScreen.startsWith(Screens.CHANNEL_INFO);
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
