import {Stack} from 'expo-router';

import {ModalFrame} from '@/components/navigation_header/modal_frame';
import {withServerDatabase} from '@/components/providers/with_server_database';
import {boundedScreen} from '@/components/states/screen_boundary';

export default withServerDatabase(ModalsLayout);

function ModalsLayout() {
  return (
    <ModalFrame>
      <Stack screenLayout={boundedScreen} screenOptions={{headerShown: true}} />
    </ModalFrame>
  );
}
