import {type BottomSheetFooterProps, BottomSheetScrollView} from '@gorhom/bottom-sheet';
import {defineMessage, useIntl} from 'react-intl';
import {useWindowDimensions} from 'react-native';

import {BottomSheetButton} from '@/components/bottom_sheet/button';
import {BottomSheetContent} from '@/components/bottom_sheet/content';
import {SheetFoot} from '@/components/bottom_sheet/foot';
import {BUTTON_HEIGHT, sheetHeight, useSheetBottomRoom} from '@/components/bottom_sheet/sizes';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {getAllServers, observeAllServers} from '@/database/queries/servers';
import {useServerUrl} from '@/database/server_context';
import {afterSheet, bottomSheet} from '@/managers/navigation/sheet';
import {NavigationStore} from '@/managers/navigation/store';
import {addNewServer} from '@/managers/session/server_screens';
import {notifications} from '@/platform/notifications';
import {useTheme} from '@/theme/provider';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {sortServersByDisplayName} from '@/utils/servers';

import {SERVER_ITEM_HEIGHT, ServerItem} from './server_item';

export const YOUR_SERVERS = defineMessage({id: 'your.servers', defaultMessage: 'Your servers'});

const ROOM_ABOVE = 4;
const PUSH_ALERT_TEXT_HEIGHT = 42;
const MAX_WINDOW_SHARE = 0.6;

/** Returns the function that opens the sheet with all servers on this device. */
export function useOpenServers(): () => void {
  const cap = Math.ceil(MAX_WINDOW_SHARE * useWindowDimensions().height);
  const [open] = useOneAtATime(async () => {
    const servers = await getAllServers();
    const mayWarn = servers.filter(({lastActiveAt}) => notifications.receivesPush && lastActiveAt > 0);
    const height = sheetHeight({
      rows: servers.length,
      rowHeight: SERVER_ITEM_HEIGHT,
      title: true,
      extra: ROOM_ABOVE + BUTTON_HEIGHT + mayWarn.length * PUSH_ALERT_TEXT_HEIGHT,
    });
    bottomSheet(() => <ServerList />, height < cap ? [1, height] : [1, cap, '80%'], AddServerButton);
    await NavigationStore.waitUntilScreenHasLoaded(Screens.BOTTOM_SHEET);
  });
  return open;
}

function ServerList() {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const servers = useObserved(() => observeAllServers(), []) ?? [];
  const footerHeight = BUTTON_HEIGHT + useSheetBottomRoom();
  return (
    <BottomSheetContent title={intl.formatMessage(YOUR_SERVERS)} testID='server_list'>
      <BottomSheetScrollView contentContainerStyle={{paddingTop: ROOM_ABOVE, paddingBottom: footerHeight}}>
        {sortServersByDisplayName([...servers], intl).map((server, place) => (
          <ServerItem key={server.url} server={server} isActive={server.url === serverUrl} highlight={place === 0} />
        ))}
      </BottomSheetScrollView>
    </BottomSheetContent>
  );
}

function AddServerButton(props: BottomSheetFooterProps) {
  const intl = useIntl();
  const theme = useTheme();
  const add = () => afterSheet(() => addNewServer(theme));
  return (
    <SheetFoot {...props}>
      <BottomSheetButton
        icon='plus'
        text={intl.formatMessage({id: 'servers.create_button', defaultMessage: 'Add a server'})}
        onPress={add}
        testID='servers.create_button'
      />
    </SheetFoot>
  );
}
