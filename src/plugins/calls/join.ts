import type {IntlShape} from 'react-intl';

import type {ActionResult} from '@/actions/frame';

export type JoinOptions = {
  channelId: string;
  intl: IntlShape;
  /** Of a new call. */
  title?: string;
  /** The root post of the thread that is to hold the call. */
  rootId?: string;
};

// Not built yet.
export async function joinCall(
  _serverUrl: string,
  _options: JoinOptions & {myUserId: string; hasMicrophonePermission: boolean},
): Promise<ActionResult<{data: string}>> {
  return {error: 'calls plugin not enabled'};
}

// Not built yet.
/** Asks what must be asked, and tells the user of a failure. Whether the call was joined. */
export async function leaveAndJoinWithAlert(_serverUrl: string, _options: JoinOptions): Promise<boolean> {
  return false;
}
