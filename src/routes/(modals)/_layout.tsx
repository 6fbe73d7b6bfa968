import {Stack} from 'expo-router';

import {withServerDatabase} from '@/components/providers/with_server_database';

export default withServerDatabase(ModalsLayout);

function ModalsLayout() {
  return <Stack screenOptions={{headerShown: true}} />;
}
