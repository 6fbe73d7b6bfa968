import {Stack} from 'expo-router';

import {withServerDatabase} from '@/components/providers/with_server_database';
import {boundedScreen} from '@/components/states/screen_boundary';

export default withServerDatabase(BottomSheetLayout);

/** Each route draws its own sheet over a transparent screen. */
function BottomSheetLayout() {
  return (
    <Stack
      screenLayout={boundedScreen}
      screenOptions={{
        presentation: 'transparentModal',
        contentStyle: {backgroundColor: 'transparent'},
        gestureEnabled: false,
        animation: 'none',
        headerShown: false,
      }}
    />
  );
}
