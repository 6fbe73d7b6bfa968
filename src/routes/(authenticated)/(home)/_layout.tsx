import {Tabs} from 'expo-router/js-tabs';

import {Screens} from '@/constants';

// Not built yet.
export default function TabLayout() {
  return (
    <Tabs backBehavior='none' screenOptions={{headerShown: false, tabBarIconStyle: {display: 'none'}}}>
      <Tabs.Screen name={Screens.CHANNEL_LIST} />
      <Tabs.Screen name={Screens.SEARCH} />
      <Tabs.Screen name={Screens.MENTIONS} />
      <Tabs.Screen name={Screens.SAVED_MESSAGES} />
      <Tabs.Screen name={Screens.ACCOUNT} />
      <Tabs.Screen name='index' options={{href: null}} />
    </Tabs>
  );
}
