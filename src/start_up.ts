import {handleFirstConnect, handleReconnect, handleResumption} from '@/actions/remote/sync/reconnect';
import * as actionSlots from '@/actions/slots';
import {handleWebSocketEvent} from '@/actions/websocket/dispatcher';
import {collectNetworkRequestData} from '@/client/request_group_report';
import * as databaseSlots from '@/database/manager/slots';
import {mayStorePicture} from '@/database/queries/servers';
import {attemptServerDatabaseRecovery} from '@/managers/database_recovery';
import {EphemeralModeManager} from '@/managers/ephemeral_mode';
import {openServersOnce} from '@/managers/launch/lifecycle';
import * as deepLinks from '@/managers/navigation/deep_links';
import {openServers, serveNotices} from '@/managers/notifications/background';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {SecurityManager} from '@/managers/security';
import * as securityAlerts from '@/managers/security/alerts';
import {onDataGone, onSessionEnd} from '@/managers/session/session_end';
import {switchToServer} from '@/managers/session/switching';
import {SessionAttributesManager} from '@/managers/session_attributes';
import * as socketSlots from '@/managers/websocket/slots';
import {openStorage} from '@/open_storage';
import {isShareOpen} from '@/platform/device';
import {mayKeepPicture} from '@/platform/images';
import {logFile} from '@/platform/logs';
import {shareEntry} from '@/platform/share_entry';
import {fetchChannelBindings, fetchThreadBindings} from '@/plugins/apps/bindings';
import {setTriggerId} from '@/plugins/apps/events';
import {leaveServerCalls} from '@/plugins/calls/server_calls';
import {getCurrentCall} from '@/plugins/calls/state';
import {openTactoraRun} from '@/plugins/tactoras/navigation';
import {readPostsAhead} from '@/screens/channel/stored_posts';
import {writeLine} from '@/utils/log';
import * as links from '@/utils/url/open_link';

/** Fills the slots through which low modules call upwards. The app and the test kit call it before anything else. */
export function startUp(): void {
  actionSlots.fetchChannelBindings.fill(fetchChannelBindings);
  actionSlots.fetchThreadBindings.fill(fetchThreadBindings);
  actionSlots.readPostsAhead.fill((...channel) => readPostsAhead(...channel));
  actionSlots.setTriggerId.fill(setTriggerId);
  collectNetworkRequestData.fill((...sample) => PerformanceMetricsManager.collectNetworkRequestData(...sample));
  databaseSlots.attemptServerDatabaseRecovery.fill(attemptServerDatabaseRecovery);
  deepLinks.openTactoraRun.fill(openTactoraRun);
  isShareOpen.fill(shareEntry.isOpen);
  links.handleDeepLink.fill(deepLinks.followPressedLink);
  mayKeepPicture.fill(mayStorePicture);
  openServers.fill(async () => {
    await openStorage();
    await openServersOnce();
  });
  securityAlerts.switchToServer.fill(switchToServer);
  socketSlots.handleFirstConnect.fill(handleFirstConnect);
  socketSlots.handleReconnect.fill(handleReconnect);
  socketSlots.handleResumption.fill(handleResumption);
  socketSlots.handleWebSocketEvent.fill(handleWebSocketEvent);
  socketSlots.isInCall.fill(() => getCurrentCall() !== null);
  writeLine.fill(logFile.write);

  onSessionEnd('leaveServerCalls', leaveServerCalls);
  onDataGone('deleteSharedFiles', () => shareEntry.deleteEarlierFiles());
  onDataGone('removeSecurity', (serverUrl) => SecurityManager.removeServer(serverUrl));
  onDataGone('removeEphemeralMode', (serverUrl) => EphemeralModeManager.removeServer(serverUrl));
  onDataGone('removeSessionAttributes', (serverUrl) => SessionAttributesManager.removeServer(serverUrl));

  PerformanceMetricsManager.init();
  serveNotices();
}
