import {Stack} from 'expo-router';

import {withServerDatabase} from '@/components/with_server_database';

export default withServerDatabase(ModalsLayout);

function ModalsLayout() {
  return <Stack screenOptions={{headerShown: true}} />;
}
