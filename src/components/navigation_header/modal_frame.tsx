import {type ReactNode, useEffect, useRef, useState} from 'react';
import {View} from 'react-native';

import {Screens} from '@/constants/screens';
import {PAGE_COLUMN} from '@/constants/view';
import {device, useIsDesk, useIsTablet} from '@/platform/device';
import {holdFocus} from '@/platform/focus';
import {useRouteParams} from '@/platform/router';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import {useBesideHome} from './beside_home';

/** In a large window, a modal floats above the screen that opened it, unless a touch keyboard may need that room. */
export function useModalsFloat(): boolean {
  return useIsTablet() && device.hasMouse();
}

/**
 * The frame of a modal, which floats, fills the window or (the channel's info on a desktop) lies beside the home
 * screen. It uses the same views in all cases, so that typed text survives a change of the window's size.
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
      <View
        ref={panel}
        role={floats ? 'dialog' : undefined}
        {...(floats && FITTED)}
        style={[styles.fill, floats && styles.panel]}
      >
        {children}
      </View>
    </View>
  );
}

/** With this attribute, `public/index.html` makes the screens inside only as high as their content. */
const FITTED = {dataSet: {fitted: ''}};

function useIsChannelInfo() {
  const {screen = ''} = useRouteParams();
  const [firstScreen] = useState(screen);
  return firstScreen.startsWith(Screens.CHANNEL_INFO);
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  fill: {flex: 1},
  // Fixed at the top: when the modal changes its height, the field that the user types into stays in place.
  backdrop: {alignItems: 'center', padding: 32, paddingTop: 72, backgroundColor: 'rgba(0,0,0,0.6)'},
  panel: {
    flexGrow: 0,
    flexShrink: 1,
    flexBasis: 'auto',
    minHeight: '50%',
    width: '100%',
    maxWidth: PAGE_COLUMN.maxWidth,
    maxHeight: 860,
    overflow: 'hidden',
    borderRadius: 12,
    backgroundColor: theme.centerChannelBg,
    boxShadow: `0 0 0 1px ${changeOpacity(theme.sidebarText, 0.2)}`,
  },
}));
