import type {BottomSheetFooterProps} from '@gorhom/bottom-sheet';
import {defineMessage, useIntl} from 'react-intl';

import {BottomSheetContent} from '@/components/bottom_sheet/content';
import {SheetButtons} from '@/components/bottom_sheet/foot';
import {Button} from '@/components/button';
import {useObserved} from '@/database/hooks';
import {observeAllServers} from '@/database/queries/servers';
import {useServerUrl} from '@/database/server_context';
import {afterSheet, bottomSheet} from '@/managers/navigation/sheet';
import {addNewServer} from '@/managers/session/server_screens';
import {useTheme} from '@/theme/provider';
import {sortServersByDisplayName} from '@/utils/servers';

import {ServerItem} from './server_item';

export const YOUR_SERVERS = defineMessage({id: 'your.servers', defaultMessage: 'Your servers'});

/** Opens the sheet with all servers on this device. */
export function openServers(): void {
  bottomSheet(() => <ServerList />, AddServerButton);
}

function ServerList() {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const servers = useObserved(() => observeAllServers(), []) ?? [];
  return (
    <BottomSheetContent title={intl.formatMessage(YOUR_SERVERS)} testID='server_list'>
      {sortServersByDisplayName([...servers], intl).map((server, place) => (
        <ServerItem key={server.url} server={server} isActive={server.url === serverUrl} highlight={place === 0} />
      ))}
    </BottomSheetContent>
  );
}

function AddServerButton(props: BottomSheetFooterProps) {
  const intl = useIntl();
  const theme = useTheme();
  const add = () => afterSheet(() => addNewServer(theme));
  return (
    <SheetButtons {...props}>
      <Button
        size='lg'
        iconName='plus'
        text={intl.formatMessage({id: 'servers.create_button', defaultMessage: 'Add a server'})}
        onPress={add}
        testID='servers.create_button'
      />
    </SheetButtons>
  );
}
