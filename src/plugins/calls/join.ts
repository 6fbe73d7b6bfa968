import type {IntlShape} from 'react-intl';

import type {ActionResult} from '@/actions/frame';
import {showAlert} from '@/platform/alerts';

import {isCallFull} from './channel_state';
import {setJoiningChannelId} from './current_call';
import {getCallsConfig} from './state';

export type JoinOptions = {
  channelId: string;
  intl: IntlShape;
  /** Of a new call. */
  title?: string;
  /** The root post of the thread that is to hold the call. */
  rootId?: string;
};

/** For every button that joins or starts a call. Until it resolves, the posts about the call show that it is joined. */
export async function joinFromView(serverUrl: string, options: JoinOptions): Promise<void> {
  const {channelId, intl} = options;
  if (isCallFull(serverUrl, channelId)) {
    showLimitRestrictedAlert(serverUrl, intl);
    return;
  }
  setJoiningChannelId(channelId);
  try {
    await leaveAndJoinWithAlert(serverUrl, options);
  } finally {
    setJoiningChannelId(null);
  }
}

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

function showLimitRestrictedAlert(serverUrl: string, intl: IntlShape) {
  showAlert(
    intl.formatMessage({id: 'mobile.calls_participant_limit_title_GA', defaultMessage: 'This call is at capacity'}),
    intl.formatMessage(
      {
        id: 'mobile.calls_limit_msg',
        defaultMessage:
          'The maximum number of participants per call is {maxParticipants}. Contact your System Admin to increase the limit.',
      },
      {maxParticipants: getCallsConfig(serverUrl).MaxCallParticipants},
    ),
    [{text: intl.formatMessage({id: 'mobile.calls_ok', defaultMessage: 'Okay'}), style: 'cancel'}],
  );
}
