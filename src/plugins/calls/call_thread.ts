import {fetchAndSwitchToThread} from '@/actions/remote/thread';
import {getActiveServerUrl} from '@/database/queries/servers';
import {switchToServer} from '@/managers/session/switching';

import type {CurrentCall} from './state';

/** Leaves the call's screen, and the server on screen if the call is on another one. */
export async function switchToCallThread({serverUrl, threadId}: CurrentCall): Promise<void> {
  if (serverUrl !== (await getActiveServerUrl())) {
    await switchToServer(serverUrl);
  }
  await fetchAndSwitchToThread(serverUrl, threadId, {isFromNotification: true});
}
