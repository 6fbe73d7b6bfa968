import {fetchAndSwitchToThread} from '@/actions/remote/thread';
import {openHomeOf} from '@/managers/session/switching';

import type {CurrentCall} from './state';

/** Opens the thread above the call's screen, and shows the call's server if another one is on screen. */
export async function switchToCallThread({serverUrl, threadId}: CurrentCall): Promise<void> {
  await openHomeOf(serverUrl);
  await fetchAndSwitchToThread(serverUrl, threadId);
}
