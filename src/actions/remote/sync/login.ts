import {type ActionResult, localAction, orThrow} from '@/actions/frame';
import {fetchConfigAndLicense} from '@/actions/remote/config';
import {getServerCredentials} from '@/database/credentials';
import {IntuneManager} from '@/managers/enrolment/intune_manager';
import {EphemeralModeManager} from '@/managers/ephemeral_mode';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {SecurityManager} from '@/managers/security';
import {WebsocketManager} from '@/managers/websocket/manager';
import type {ClientConfig} from '@/types/config';

/** Runs after a sign-in, and resolves after the server's first synchronisation. */
export function loginEntry({serverUrl}: {serverUrl: string}): Promise<ActionResult> {
  return localAction(
    'loginEntry',
    serverUrl,
    async () => {
      PerformanceMetricsManager.skipLoadMetric();
      PerformanceMetricsManager.startTimeToInteraction();
      const {config} = orThrow(await fetchConfigAndLicense(serverUrl));
      await connectServer(serverUrl, config);
      return {};
    },
    {log: false},
  );
}

/** Opens the socket, which synchronises until that has succeeded once. Resolves after the first try. */
export async function connectServer(serverUrl: string, config?: ClientConfig): Promise<void> {
  const credentials = await getServerCredentials(serverUrl);
  if (credentials) {
    SecurityManager.addServer(serverUrl, config, await IntuneManager.getPolicy(serverUrl));
    await EphemeralModeManager.addServer(serverUrl);
    await WebsocketManager.createClient(serverUrl, credentials.token, credentials.preauthSecret);
    await WebsocketManager.initializeClient(serverUrl, 'Login');
  }
}
