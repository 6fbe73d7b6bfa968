import {type ReactNode, useEffect, useRef, useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {initialWindowMetrics, SafeAreaProvider} from 'react-native-safe-area-context';

import {ModalFrame} from '@/components/navigation_header/modal_frame';
import {LocaleProvider} from '@/components/providers/locale_provider';
import {holdFocus} from '@/platform/focus';
import {KeyboardProvider} from '@/platform/keyboard';
import {shareEntry} from '@/platform/share_entry';
import {CustomThemeProvider, useThemeByAppearanceWithDefault} from '@/theme/provider';
import {useListener} from '@/utils/hooks/use_listener';

import {Share} from './share';

/** Posts what another app shares. The open app lies beneath and keeps its place, so this brings its own providers. */
export function ShareExtension() {
  const theme = useThemeByAppearanceWithDefault();
  const shareNumber = useShareNumber();
  return (
    <Cover>
      <SafeAreaProvider initialMetrics={initialWindowMetrics}>
        <LocaleProvider>
          <KeyboardProvider>
            <CustomThemeProvider theme={theme}>
              <ModalFrame>
                <Share key={shareNumber} />
              </ModalFrame>
            </CustomThemeProvider>
          </KeyboardProvider>
        </LocaleProvider>
      </SafeAreaProvider>
    </Cover>
  );
}

/** Keeps the focus of a keyboard off the app beneath. */
function Cover({children}: {children: ReactNode}) {
  const cover = useRef<View>(null);
  useEffect(() => holdFocus(cover.current), []);
  return (
    <View ref={cover} style={StyleSheet.absoluteFill} testID='share_extension'>
      {children}
    </View>
  );
}

/** A further share takes the place of the one that is still open. */
function useShareNumber() {
  const [number, setNumber] = useState(0);
  useListener(shareEntry.onOpen, () => setNumber((before) => before + 1));
  return number;
}
