import {type ReactNode, useEffect} from 'react';
import {StyleSheet, View} from 'react-native';

import {SecurityManager} from '@/managers/security';
import {isCovered} from '@/managers/security/cover';
import {keyboard} from '@/platform/keyboard';
import {changeOpacity} from '@/theme/colors';
import {useThemeByAppearanceWithDefault} from '@/theme/provider';
import {startDetached} from '@/utils/detached';
import {useBackKey} from '@/utils/hooks/use_back_key';

import {VimbraIcon} from './vimbra_icon';

/**
 * Hides its children while a gate of the device or of the active server is closed. They keep their state, but no eye,
 * finger, key or screen reader reaches them. It starts the server's gates, so that these guard every first screen.
 */
export function GateCover({children}: {children: ReactNode}) {
  const isClosed = isCovered.useValue();
  useEffect(() => SecurityManager.start(), []);

  // The browser's word for "takes no focus", which React Native's types lack.
  const outOfReach = {'aria-hidden': isClosed, inert: isClosed};
  return (
    <>
      <View collapsable={false} style={[styles.app, isClosed && styles.hidden]} {...outOfReach}>
        {children}
      </View>
      {isClosed && <Cover />}
    </>
  );
}

function Cover() {
  const theme = useThemeByAppearanceWithDefault();
  useEffect(() => startDetached(keyboard.dismiss(), 'Closing the keyboard'), []);
  useBackKey(() => true);
  return (
    <View style={[styles.cover, {backgroundColor: theme.centerChannelBg}]} testID='gate_cover'>
      <VimbraIcon name='lock-outline' size={64} color={changeOpacity(theme.centerChannelColor, 0.6)} />
    </View>
  );
}

const styles = StyleSheet.create({
  app: {flex: 1},
  hidden: {opacity: 0, pointerEvents: 'none'},
  cover: {position: 'absolute', inset: 0, alignItems: 'center', justifyContent: 'center'},
});
