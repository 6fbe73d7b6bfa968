import {addToDraft} from '@/actions/local/draft_text';
import {Screens} from '@/constants/screens';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getActiveServer, isActiveServer} from '@/database/queries/servers';
import {getCurrentChannelId} from '@/database/queries/system';
import {holdingTyped} from '@/managers/choice';
import {getStartScreen} from '@/managers/launch/route';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {afterSheet} from '@/managers/navigation/sheet';
import {isChannelInSight, NavigationStore} from '@/managers/navigation/store';
import {switchToServer} from '@/managers/session/switching';
import {catchTyping} from '@/platform/composer_input';

/** Opens the server pressed in the list. What is typed meanwhile waits for the channel that it shows, if any. */
export function enterServer(serverUrl: string): Promise<void> {
  return holdingTyped(async () => {
    await afterSheet(() => openServer(serverUrl));
    if (isChannelInSight() && (await isActiveServer(serverUrl))) {
      const channelId = await getCurrentChannelId(getServerDatabaseAndOperator(serverUrl).database);
      catchTyping(channelId, {sendsEarly: false, keep: (text) => addToDraft(serverUrl, channelId, text)});
    }
  });
}

/** Shows the server's home screen, or another one that it needs first. */
async function openServer(serverUrl: string) {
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
