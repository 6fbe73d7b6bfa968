import {Tabs} from 'expo-router/js-tabs';

import {ScreenBoundary} from '@/components/states/screen_boundary';
import {TabBar} from '@/screens/home/tabs/tab_bar';
import {TabScene} from '@/screens/home/tabs/tab_scene';
import {HOME_TABS} from '@/screens/home/tabs/tabs';
import {useTheme} from '@/theme/provider';

export default function TabLayout() {
  const theme = useTheme();
  return (
    <Tabs
      backBehavior='none'
      screenOptions={{headerShown: false, sceneStyle: {backgroundColor: theme.centerChannelBg}}}
      screenLayout={({route, navigation, children}) => {
        const {routes, index} = navigation.getState();
        return (
          <TabScene routeName={route.name} isSelected={routes[index].key === route.key}>
            <ScreenBoundary>{children}</ScreenBoundary>
          </TabScene>
        );
      }}
      tabBar={({state, navigation}) => (
        <TabBar
          selectedTab={state.routes[state.index].name}
          navigate={(tab, params) => navigation.navigate(tab, params)}
        />
      )}
    >
      {HOME_TABS.map(({name}) => (
        <Tabs.Screen key={name} name={name} />
      ))}
      <Tabs.Screen name='index' />
    </Tabs>
  );
}
