import type {IntlShape} from 'react-intl';

import {requestAction} from '@/actions/frame';
import {askYesOrNo} from '@/managers/alerts';
import {dismissBottomSheet} from '@/managers/navigation/sheet';
import {tellingFailure} from '@/managers/snack_bar';
import {startDetached} from '@/utils/detached';

import {needsRecordingErrorAlert, needsRecordingWillBePostedAlert} from './recording_locks';
import {type CallPlace, getCallsConfig} from './state';

// What a host or an administrator can do in the current call. The server answers with events, which change the state.

export function hostMake({serverUrl, channelId}: CallPlace, userId: string) {
  return tellingFailure(requestAction('hostMake', serverUrl, (client) => client.hostMake(channelId, userId)));
}

export function hostMuteSession({serverUrl, channelId}: CallPlace, sessionId: string) {
  return tellingFailure(requestAction('hostMuteSession', serverUrl, (client) => client.hostMute(channelId, sessionId)));
}

export function hostMuteOthers({serverUrl, channelId}: CallPlace) {
  return tellingFailure(requestAction('hostMuteOthers', serverUrl, (client) => client.hostMuteOthers(channelId)));
}

export function hostStopScreenshare({serverUrl, channelId}: CallPlace, sessionId: string) {
  return tellingFailure(
    requestAction('hostStopScreenshare', serverUrl, (client) => client.hostScreenOff(channelId, sessionId)),
  );
}

export function hostLowerHand({serverUrl, channelId}: CallPlace, sessionId: string) {
  return tellingFailure(
    requestAction('hostLowerHand', serverUrl, (client) => client.hostLowerHand(channelId, sessionId)),
  );
}

/** Asks first. Also closes the participant's sheet. */
export async function removeFromCall(place: CallPlace, sessionId: string, displayName: string, intl: IntlShape) {
  const isSure = await askYesOrNo(intl, {
    title: {id: 'mobile.calls_remove_alert_title', defaultMessage: 'Remove participant'},
    question: intl.formatMessage(
      {
        id: 'mobile.calls_remove_alert_body',
        defaultMessage: 'Are you sure you want to remove {displayName} from the call?',
      },
      {displayName},
    ),
    yes: {id: 'mobile.calls_remove', defaultMessage: 'Remove'},
    isDestructive: true,
  });
  if (isSure) {
    startDetached(hostRemove(place, sessionId), 'Removing somebody from a call');
    await dismissBottomSheet();
  }
}

function hostRemove({serverUrl, channelId}: CallPlace, sessionId: string) {
  return tellingFailure(requestAction('hostRemove', serverUrl, (client) => client.hostRemove(channelId, sessionId)));
}

export function startCallRecording({serverUrl, channelId}: CallPlace) {
  needsRecordingErrorAlert();
  return tellingFailure(
    requestAction('startCallRecording', serverUrl, (client) => client.startCallRecording(channelId)),
  );
}

export function stopCallRecording({serverUrl, channelId}: CallPlace) {
  needsRecordingWillBePostedAlert();
  needsRecordingErrorAlert();
  return tellingFailure(requestAction('stopCallRecording', serverUrl, (client) => client.stopCallRecording(channelId)));
}

/** Asks whether to stop the recording. */
export function stopRecordingConfirmationAlert({serverUrl}: CallPlace, intl: IntlShape): Promise<boolean> {
  const withTranscription = getCallsConfig(serverUrl).EnableTranscriptions;
  return askYesOrNo(intl, {
    title: withTranscription
      ? {id: 'mobile.calls_host_rec_trans_stop_title', defaultMessage: 'Stop recording and transcription'}
      : {id: 'mobile.calls_host_rec_stop_title', defaultMessage: 'Stop recording'},
    question: withTranscription
      ? {
          id: 'mobile.calls_host_rec_trans_stop_body',
          defaultMessage:
            'The call recording and transcription files will be processed and posted in the call thread. Are you sure you want to stop the recording and transcription?',
        }
      : {
          id: 'mobile.calls_host_rec_stop_body',
          defaultMessage:
            'The call recording will be processed and posted in the call thread. Are you sure you want to stop the recording?',
        },
    no: {id: 'mobile.calls_cancel', defaultMessage: 'Cancel'},
    yes: {id: 'mobile.calls_host_rec_stop_confirm', defaultMessage: 'Stop recording'},
    isDestructive: true,
  });
}
