import {PortalProvider} from '@gorhom/portal';
import {DefaultTheme, Stack, ThemeProvider as RouterThemeProvider} from 'expo-router';
import {useEffect} from 'react';
import {StyleSheet} from 'react-native';
import {GestureHandlerRootView} from 'react-native-gesture-handler';

import {LocaleProvider} from '@/components/locale_provider';
import type {Theme} from '@/constants/themes';
import {useNavigationRoot} from '@/managers/navigation/root';
import {KeyboardProvider} from '@/platform/keyboard';
import {hideSplash} from '@/platform/runtime';
import {isLight} from '@/theme/colors';
import {CustomThemeProvider, useThemeByAppearanceWithDefault} from '@/theme/provider';

// The router's own grey would cover what lies beneath a sheet.
const ROUTER_THEME = {...DefaultTheme, colors: {...DefaultTheme.colors, background: 'transparent'}};

// Not built yet.
export default function RootLayout() {
  const theme = useThemeByAppearanceWithDefault();
  useNavigationRoot();
  useEffect(hideSplash, []);
  return (
    <GestureHandlerRootView style={styles.app}>
      <LocaleProvider>
        <PortalProvider>
          <KeyboardProvider>
            <CustomThemeProvider theme={theme}>
              <RootStack theme={theme} />
            </CustomThemeProvider>
          </KeyboardProvider>
        </PortalProvider>
      </LocaleProvider>
    </GestureHandlerRootView>
  );
}

function RootStack({theme}: {theme: Theme}) {
  return (
    <RouterThemeProvider value={ROUTER_THEME}>
      <Stack
        screenOptions={{
          headerShown: false,
          animation: 'none',
          contentStyle: {backgroundColor: theme.centerChannelBg},
          statusBarStyle: isLight(theme.sidebarBg) ? 'dark' : 'light',
        }}
      >
        <Stack.Screen name='index' />
        <Stack.Screen name='(unauthenticated)' />
        <Stack.Screen name='(authenticated)' />
        <Stack.Screen name='(modals)' options={{presentation: 'modal', animation: 'slide_from_bottom'}} />
        <Stack.Screen
          name='(bottom_sheet)'
          options={{presentation: 'transparentModal', contentStyle: {backgroundColor: 'transparent'}}}
        />
      </Stack>
    </RouterThemeProvider>
  );
}

const styles = StyleSheet.create({app: {flex: 1}});
