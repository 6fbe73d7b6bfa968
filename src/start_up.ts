import {catchUpOpenPosts} from '@/actions/remote/entry/open_posts';
import {handleFirstConnect, handleReconnect} from '@/actions/remote/entry/reconnect';
import {readAhead, refreshBindings, refreshThreadBindings, takeTriggerId} from '@/actions/slots';
import {handleWebSocketEvent} from '@/actions/websocket/dispatcher';
import {metricsSink} from '@/client/request_group_report';
import {recoverDatabase} from '@/database/manager/slots';
import {attemptServerDatabaseRecovery} from '@/managers/database_recovery';
import {EphemeralModeManager} from '@/managers/ephemeral_mode';
import {openServersOnce} from '@/managers/launch/lifecycle';
import {handleDeepLink, openRun} from '@/managers/navigation/deep_links';
import {openServers, serveNotices} from '@/managers/notifications/background';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {SecurityManager} from '@/managers/security';
import {switchServer} from '@/managers/security/alerts';
import {onDataGone, onSessionEnd} from '@/managers/session/session_end';
import {switchToServer} from '@/managers/session/switching';
import {SessionAttributesManager} from '@/managers/session_attributes';
import {
  catchUpPosts,
  handleSocketEvent,
  isInCall,
  synchroniseAfterGap,
  synchroniseFirst,
} from '@/managers/websocket/slots';
import {openStorage} from '@/open_storage';
import {isShareOpen} from '@/platform/device';
import {logFile} from '@/platform/logs';
import {shareEntry} from '@/platform/share_entry';
import {fetchChannelBindings, fetchThreadBindings} from '@/plugins/apps/bindings';
import {setTriggerId} from '@/plugins/apps/events';
import {leaveServerCalls} from '@/plugins/calls/server_calls';
import {getCurrentCall} from '@/plugins/calls/state';
import {openTactoraRun} from '@/plugins/tactoras/navigation';
import {readPostsAhead} from '@/screens/channel/stored_posts';
import {writeLine} from '@/utils/log';
import {followInApp} from '@/utils/url/open_link';

/** Fills the slots through which low modules call upwards. The app and the test kit call it before anything else. */
export function startUp(): void {
  catchUpPosts.fill(catchUpOpenPosts);
  followInApp.fill(handleDeepLink);
  handleSocketEvent.fill(handleWebSocketEvent);
  isShareOpen.fill(shareEntry.isOpen);
  isInCall.fill(() => getCurrentCall() !== null);
  metricsSink.fill((...sample) => PerformanceMetricsManager.collectNetworkRequestData(...sample));
  openRun.fill(openTactoraRun);
  openServers.fill(async () => {
    await openStorage();
    await openServersOnce();
  });
  readAhead.fill((...channel) => readPostsAhead(...channel));
  recoverDatabase.fill(attemptServerDatabaseRecovery);
  refreshBindings.fill(fetchChannelBindings);
  refreshThreadBindings.fill(fetchThreadBindings);
  switchServer.fill(switchToServer);
  synchroniseAfterGap.fill(handleReconnect);
  synchroniseFirst.fill(handleFirstConnect);
  takeTriggerId.fill(setTriggerId);
  writeLine.fill(logFile.write);

  onSessionEnd('leaveServerCalls', leaveServerCalls);
  onDataGone('removeSecurity', (serverUrl) => SecurityManager.removeServer(serverUrl));
  onDataGone('removeEphemeralMode', (serverUrl) => EphemeralModeManager.removeServer(serverUrl));
  onDataGone('removeSessionAttributes', (serverUrl) => SessionAttributesManager.removeServer(serverUrl));

  PerformanceMetricsManager.init();
  serveNotices();
}
