import type {IntlShape} from 'react-intl';
import {distinctUntilChanged, Subscription} from 'rxjs';

import {type AlertButton, showAlert} from '@/platform/alerts';

import {leaveCallIn} from './in_call';
import {takeRecordingAlert} from './recording_locks';
import {type CurrentCall, getCallsConfig, observeCurrentCall} from './state';

/** Shows the alerts about a call's recording, on any screen. Whoever stays in the call agrees to it. */
export function showRecordingAlerts(intl: IntlShape): Subscription {
  const notices = new Subscription();
  const calls = observeCurrentCall().pipe(
    distinctUntilChanged(
      (a, b) => a?.connected === b?.connected && a?.recState === b?.recState && a?.hostId === b?.hostId,
    ),
  );
  notices.add(
    calls.subscribe((call) => {
      if (call?.connected) {
        showDueAlerts(call, intl, notices);
      }
    }),
  );
  return notices;
}

const UNASKED = {opens: 'unasked'} as const;

function showDueAlerts(call: CurrentCall, intl: IntlShape, notices: Subscription) {
  const {start_at: startAt = 0, end_at: endAt = 0, err} = call.recState ?? {};
  const isHost = call.hostId === call.myUserId;
  const dismiss = {text: intl.formatMessage({id: 'mobile.calls_dismiss', defaultMessage: 'Dismiss'})};
  if (startAt && !endAt && takeRecordingAlert('recording')) {
    const notice = isHost
      ? showAlert(...hostText(call, intl), [dismiss], UNASKED)
      : showAlert(...participantText(call, intl), participantButtons(call, intl), UNASKED);
    notices.add(() => notice.remove());
  }
  if (isHost && startAt && endAt && takeRecordingAlert('willBePosted')) {
    showAlert(
      intl.formatMessage({
        id: 'mobile.calls_host_rec_stopped_title',
        defaultMessage: 'Recording has stopped. Processing...',
      }),
      intl.formatMessage({
        id: 'mobile.calls_host_rec_stopped',
        defaultMessage: "You can find the recording in this call's chat thread once it's finished processing.",
      }),
      [dismiss],
      UNASKED,
    );
  }
  if (isHost && err && takeRecordingAlert('error')) {
    showAlert(
      intl.formatMessage({
        id: 'mobile.calls_host_rec_error_title',
        defaultMessage: 'Something went wrong with the recording',
      }),
      intl.formatMessage({
        id: 'mobile.calls_host_rec_error',
        defaultMessage: 'Please try to record again. You can also contact your system admin for troubleshooting help.',
      }),
      [dismiss],
      UNASKED,
    );
  }
}

function hostText({serverUrl}: CurrentCall, {formatMessage}: IntlShape): [title: string, text: string] {
  return getCallsConfig(serverUrl).EnableTranscriptions
    ? [
        formatMessage({
          id: 'mobile.calls_host_transcription_title',
          defaultMessage: 'Recording and transcription has started',
        }),
        formatMessage({
          id: 'mobile.calls_host_transcription',
          defaultMessage: 'Consider letting everyone know that this meeting is being recorded and transcribed.',
        }),
      ]
    : [
        formatMessage({id: 'mobile.calls_host_rec_title', defaultMessage: 'You are recording'}),
        formatMessage({
          id: 'mobile.calls_host_rec',
          defaultMessage:
            'You are recording this meeting. Consider letting everyone know that this meeting is being recorded.',
        }),
      ];
}

function participantText({serverUrl}: CurrentCall, {formatMessage}: IntlShape): [title: string, text: string] {
  return getCallsConfig(serverUrl).EnableTranscriptions
    ? [
        formatMessage({
          id: 'mobile.calls_participant_transcription_title',
          defaultMessage: 'Recording and transcription is in progress',
        }),
        formatMessage({
          id: 'mobile.calls_participant_transcription',
          defaultMessage:
            'The host has started recording and transcription for this meeting. By staying in the meeting, you give consent to being recorded and transcribed.',
        }),
      ]
    : [
        formatMessage({id: 'mobile.calls_participant_rec_title', defaultMessage: 'Recording is in progress'}),
        formatMessage({
          id: 'mobile.calls_participant_rec',
          defaultMessage:
            'The host has started recording this meeting. By staying in the meeting you give consent to being recorded.',
        }),
      ];
}

function participantButtons(call: CurrentCall, {formatMessage}: IntlShape): AlertButton[] {
  return [
    {
      text: formatMessage({id: 'mobile.calls_leave', defaultMessage: 'Leave'}),
      style: 'destructive',
      // On Android the alert may still be open when its call has ended.
      onPress: () => leaveCallIn(call),
    },
    {text: formatMessage({id: 'mobile.calls_okay', defaultMessage: 'Okay'})},
  ];
}
