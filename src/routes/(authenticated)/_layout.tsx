import {Redirect, Stack} from 'expo-router';

import {ClassificationBannerContainer} from '@/components/classification_banner/container';
import {CardBesideHome} from '@/components/navigation_header/beside_home';
import {withServerDatabase} from '@/components/providers/with_server_database';
import {boundedScreen} from '@/components/states/screen_boundary';
import {Screens} from '@/constants/screens';
import {useHasCredentials} from '@/managers/navigation/has_credentials';
import {getRouterPath} from '@/managers/navigation/paths';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

export default withServerDatabase(AuthenticatedLayout);

function AuthenticatedLayout() {
  const theme = useTheme();
  const hasCredentials = useHasCredentials();
  if (hasCredentials === undefined) {
    return null;
  }
  if (!hasCredentials) {
    return <Redirect href={getRouterPath(Screens.SERVER)} />;
  }
  return (
    <ClassificationBannerContainer>
      <Stack
        screenLayout={(screen) => <CardBesideHome route={screen.route}>{boundedScreen(screen)}</CardBesideHome>}
        screenOptions={{
          headerShown: false,
          animation: 'default',
          contentStyle: {backgroundColor: theme.centerChannelBg},
          headerTitleStyle: typography('Body', 300, 'SemiBold'),
          headerTintColor: theme.sidebarHeaderTextColor,
        }}
      >
        <Stack.Screen name={Screens.HOME} />
        <Stack.Screen
          name={Screens.PERMALINK}
          options={{
            presentation: 'transparentModal',
            animation: 'fade',
            contentStyle: {backgroundColor: 'transparent'},
          }}
        />
      </Stack>
    </ClassificationBannerContainer>
  );
}
