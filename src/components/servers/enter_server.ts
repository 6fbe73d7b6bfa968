import {Screens} from '@/constants/screens';
import {getActiveServer} from '@/database/queries/servers';
import {getStartScreen} from '@/managers/launch/route';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';
import {switchToServer} from '@/managers/session/switching';

/** Switches to a server and opens the right screen: instead of the home screen, the server may need another one. */
export async function enterServer(serverUrl: string): Promise<void> {
  await switchToServer(serverUrl);
  const server = await getActiveServer();
  if (server?.url !== serverUrl) {
    return;
  }
  if (server.persistenceFlag === 'wiped') {
    navigateToScreen(Screens.DATA_ERASED, {serverUrl, displayName: server.displayName}, {replace: true});
    return;
  }
  const screen = await getStartScreen(serverUrl);
  if (!NavigationStore.isScreenInStack(screen)) {
    navigateToScreen(screen, undefined, {replace: true});
  }
}
