import {Redirect, Stack} from 'expo-router';
import {StyleSheet} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {boundedScreen} from '@/components/states/screen_boundary';
import {Screens} from '@/constants/screens';
import {useHasCredentials} from '@/managers/navigation/has_credentials';
import {getRouterPath} from '@/managers/navigation/paths';
import {isLight} from '@/theme/colors';
import {CustomThemeProvider, useThemeByAppearanceWithDefault} from '@/theme/provider';

export default function UnauthenticatedLayout() {
  const theme = useThemeByAppearanceWithDefault();
  const {centerChannelBg} = theme;
  if (useHasCredentials()) {
    return <Redirect href={getRouterPath(Screens.HOME)} />;
  }
  return (
    <SafeAreaView edges={['left', 'right']} style={styles.screen}>
      <CustomThemeProvider theme={theme}>
        <Stack
          screenLayout={boundedScreen}
          screenOptions={{
            headerShown: false,
            headerBackVisible: false,
            headerTransparent: true,
            animation: 'none',
            contentStyle: {backgroundColor: centerChannelBg},
            statusBarStyle: isLight(centerChannelBg) ? 'dark' : 'light',
          }}
        >
          <Stack.Screen name={Screens.SERVER} />
          <Stack.Screen name={Screens.LOGIN} />
          <Stack.Screen name={Screens.SSO} />
          <Stack.Screen name={Screens.MFA} />
          <Stack.Screen name={Screens.FORGOT_PASSWORD} />
          <Stack.Screen name={Screens.ONBOARDING} />
        </Stack>
      </CustomThemeProvider>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({screen: {flex: 1}});
