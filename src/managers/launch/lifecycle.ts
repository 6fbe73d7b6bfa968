import {deleteProtectedFiles} from '@/actions/local/file';
import {deleteUnusedDownloads, deleteUnusedPickedFiles} from '@/actions/local/picked_files';
import {restoreCommands} from '@/actions/remote/command';
import {NetworkManager} from '@/client/network_manager';
import {getAllServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {findServerDatabase} from '@/database/manager/open_databases';
import {queryAllActiveServers} from '@/database/queries/servers';
import {watchBurntPosts} from '@/managers/burnt_posts';
import {EphemeralModeManager} from '@/managers/ephemeral_mode';
import {GlobalEventHandler} from '@/managers/global_events';
import {attachInterruptedPick} from '@/managers/interrupted_pick';
import {ManagedApp} from '@/managers/managed_app';
import {NavigationStore} from '@/managers/navigation/store';
import {PushNotifications} from '@/managers/notifications/push_notifications';
import {setCurrentThreadId} from '@/managers/reading';
import {SecurityManager} from '@/managers/security';
import {SessionManager} from '@/managers/session';
import {finishSessionEnds} from '@/managers/session/termination';
import {SessionAttributesManager} from '@/managers/session_attributes';
import {WebsocketManager} from '@/managers/websocket/manager';
import {CallsManager} from '@/plugins/calls/manager';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';

/** Opened once: the app and the share entry may start together, and Android may restart the view in one process. */
let serversOpened: Promise<{hasCredentials: boolean}> | undefined;

/** Starts the managers. Nothing in here waits for a server, so that the stored messages show at once. */
export async function initialize(): Promise<void> {
  const {hasCredentials} = await openServersOnce();

  NavigationStore.reset();
  setCurrentThreadId('');
  EphemeralStore.setProcessingNotification('');
  await SecurityManager.init();
  await SessionAttributesManager.syncStaticValues();
  GlobalEventHandler.init();
  ManagedApp.init();
  SessionManager.init();
  CallsManager.initialize();
  PushNotifications.init(hasCredentials);
  startDetached(attachInterruptedPick(), 'Attaching an interrupted photo');
}

/** Opens the databases and clients of all signed-in servers. The share entry needs nothing else. */
export function openServersOnce(): Promise<{hasCredentials: boolean}> {
  serversOpened ??= openServers().catch((error: unknown) => {
    serversOpened = undefined;
    throw error;
  });
  return serversOpened;
}

/** Runs when the app's view is removed. Databases, clients and sockets stay open, since the process may live on. */
export function cleanup(): void {
  ManagedApp.cleanup();
  SecurityManager.cleanup();
  SessionManager.cleanup();
  CallsManager.cleanup();
  PushNotifications.cleanup();
}

async function openServers() {
  await DatabaseManager.initAppDatabase();
  await finishSessionEnds();
  const servers = (await queryAllActiveServers()?.fetch()) ?? [];
  const signedIn = await getAllServerCredentials(servers.map(({url}) => url));
  await DatabaseManager.initServerDatabases(signedIn.map(({serverUrl}) => serverUrl));
  const credentials = signedIn.filter(({serverUrl}) => findServerDatabase(serverUrl));
  await DatabaseManager.activateOpenServer();
  // The user can also log out of a server whose database cannot be read.
  await NetworkManager.init(signedIn);
  await EphemeralModeManager.init(credentials);
  await WebsocketManager.init(credentials);
  credentials.forEach(({serverUrl}) => {
    startDetached(restoreCommands(serverUrl), 'Restoring commands');
    startDetached(deleteUnusedDownloads(serverUrl), 'Deleting downloads');
    startDetached(deleteUnusedPickedFiles(serverUrl), 'Deleting the copies of files');
    startDetached(deleteProtectedFiles(serverUrl), 'Deleting protected files');
  });
  watchBurntPosts();
  return {hasCredentials: credentials.length > 0};
}
