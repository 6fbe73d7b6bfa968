import {Stack} from 'expo-router';

import {ModalFrame} from '@/components/navigation_header/modal_frame';
import {withServerDatabase} from '@/components/providers/with_server_database';

export default withServerDatabase(ModalsLayout);

function ModalsLayout() {
  return (
    <ModalFrame>
      <Stack screenOptions={{headerShown: true}} />
    </ModalFrame>
  );
}
