import {PortalProvider} from '@gorhom/portal';
import {DefaultTheme, Stack, ThemeProvider as RouterThemeProvider} from 'expo-router';
import {StyleSheet} from 'react-native';
import {GestureHandlerRootView} from 'react-native-gesture-handler';

import {GateCover} from '@/components/gate_cover';
import {useModalsFloat} from '@/components/navigation_header/modal_frame';
import {InAppNotificationContainer} from '@/components/notification_banner';
import {LocaleProvider} from '@/components/providers/locale_provider';
import {BeneathPrompts, ReviewAppContainer, ShareFeedbackContainer} from '@/components/review_prompts';
import {SnackBarContainer} from '@/components/snack_bar/container';
import {ErrorBoundary} from '@/components/states/error_boundary';
import {boundedScreen} from '@/components/states/screen_boundary';
import {WaitingSign} from '@/components/states/waiting_sign';
import {Watermark} from '@/components/watermark';
import {Screens} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {useObserved} from '@/database/hooks';
import {useAppStart} from '@/managers/launch/use_app_start';
import {useNavigationBarColor} from '@/managers/launch/use_navigation_bar';
import {useNavigationRoot} from '@/managers/navigation/root';
import {KeyboardProvider} from '@/platform/keyboard';
import {CallsAbovePages} from '@/plugins/calls/bars/calls_above_pages';
import {isLight} from '@/theme/colors';
import {CustomThemeProvider} from '@/theme/provider';
import {EphemeralStore} from '@/utils/ephemeral_store';

// The router's own grey would cover what lies beneath a sheet.
const ROUTER_THEME = {...DefaultTheme, colors: {...DefaultTheme.colors, background: 'transparent'}};
const SEE_THROUGH = {presentation: 'transparentModal', contentStyle: {backgroundColor: 'transparent'}} as const;
const FULL_MODAL = {presentation: 'modal', animation: 'slide_from_bottom'} as const;

export default function RootLayout() {
  const theme = useObserved(EphemeralStore.observeTheme, []) ?? EphemeralStore.getTheme();
  const isReady = useAppStart();
  useNavigationRoot();
  if (!isReady) {
    return null;
  }
  return (
    <GestureHandlerRootView style={styles.app}>
      <LocaleProvider>
        <GateCover>
          <PortalProvider>
            <KeyboardProvider>
              <CustomThemeProvider theme={theme}>
                <BeneathPrompts>
                  <CallsAbovePages>
                    <RootStack theme={theme} />
                    <ErrorBoundary fallback={() => null}>
                      <InAppNotificationContainer />
                    </ErrorBoundary>
                  </CallsAbovePages>
                </BeneathPrompts>
                <NavigationBarColor theme={theme} />
                <SnackBarContainer />
                <WaitingSign />
                <ErrorBoundary fallback={() => null}>
                  <Watermark />
                </ErrorBoundary>
                <ReviewAppContainer />
                <ShareFeedbackContainer />
              </CustomThemeProvider>
            </KeyboardProvider>
          </PortalProvider>
        </GateCover>
      </LocaleProvider>
    </GestureHandlerRootView>
  );
}

function RootStack({theme}: {theme: Theme}) {
  const modalsFloat = useModalsFloat();
  return (
    <RouterThemeProvider value={ROUTER_THEME}>
      <Stack
        screenLayout={boundedScreen}
        screenOptions={{
          headerShown: false,
          animation: 'none',
          contentStyle: {backgroundColor: theme.centerChannelBg},
          statusBarStyle: isLight(theme.sidebarBg) ? 'dark' : 'light',
        }}
      >
        <Stack.Screen name='index' />
        <Stack.Screen name='(unauthenticated)' />
        <Stack.Screen
          name='(authenticated)'
          // A linked message that opens from a modal lies in a second one. What is beneath shows around it.
          options={({route: {params = {}}}) =>
            'screen' in params && params.screen === Screens.PERMALINK ? SEE_THROUGH : {}
          }
        />
        <Stack.Screen name='(modals)' options={modalsFloat ? SEE_THROUGH : FULL_MODAL} />
        <Stack.Screen name='(bottom_sheet)' options={SEE_THROUGH} />
      </Stack>
    </RouterThemeProvider>
  );
}

/** Drawn again whenever another screen is on top. In the root layout, that would draw the whole app again. */
function NavigationBarColor({theme}: {theme: Theme}) {
  useNavigationBarColor(theme);
  return null;
}

const styles = StyleSheet.create({app: {flex: 1}});
