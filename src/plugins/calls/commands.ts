import {defineMessages, type IntlShape} from 'react-intl';

import type {DraftPlace} from '@/actions/local/draft_change';

import {startCallRecording, stopCallRecording} from './host';
import {leaveCallIn} from './in_call';
import {leaveAndJoinWithAlert} from './join';
import {handleEndCall} from './leave';
import {type CurrentCall, currentCallIn, getChannelsWithCalls} from './state';

const errors = defineMessages({
  callExists: {id: 'mobile.calls_start_call_exists', defaultMessage: 'A call is already ongoing in the channel.'},
  notConnected: {
    id: 'mobile.calls_not_connected',
    defaultMessage: "You're not connected to a call in the current channel.",
  },
  startInProgress: {
    id: 'mobile.calls_recording_start_in_progress',
    defaultMessage: 'A recording is already in progress.',
  },
  startForbidden: {
    id: 'mobile.calls_recording_start_no_permissions',
    defaultMessage: "You don't have permissions to start a recording. Please ask the call host to start a recording.",
  },
  stopNothing: {id: 'mobile.calls_recording_stop_none_in_progress', defaultMessage: 'No recording is in progress.'},
  stopForbidden: {
    id: 'mobile.calls_recording_stop_no_permissions',
    defaultMessage: "You don't have permissions to stop the recording. Please ask the call host to stop the recording.",
  },
});

type Outcome = keyof typeof errors | 'handled' | 'unknown';

/** Commands that are not known here go on to the server, which may know them. */
export async function handleCallsSlashCommand(
  text: string,
  place: DraftPlace,
  intl: IntlShape,
): Promise<{handled: boolean; error?: string}> {
  const outcome = await perform(text.split(' '), place, intl);
  return outcome === 'handled' || outcome === 'unknown'
    ? {handled: outcome === 'handled'}
    : {handled: false, error: intl.formatMessage(errors[outcome])};
}

async function perform(words: string[], place: DraftPlace, intl: IntlShape): Promise<Outcome> {
  const [command, action, ...rest] = words;
  const {serverUrl, channelId, rootId} = place;
  if (command !== '/call') {
    return 'unknown';
  }
  switch (action) {
    case 'end':
      await handleEndCall(place, intl);
      return 'handled';
    case 'start':
    case 'join':
      if (action === 'start' && getChannelsWithCalls(serverUrl)[channelId]) {
        return 'callExists';
      }
      await leaveAndJoinWithAlert(serverUrl, {channelId, intl, title: rest.join(' '), rootId});
      return 'handled';
    case 'leave':
      return leaveCallIn({serverUrl, channelId}) ? 'handled' : 'notConnected';
    case 'recording': {
      const call = currentCallIn({serverUrl, channelId});
      if (rest.length === 0) {
        return 'unknown';
      }
      return call ? record(call, rest[0]) : 'notConnected';
    }
    default:
      return 'unknown';
  }
}

async function record(call: CurrentCall, action: string): Promise<Outcome> {
  const {recState, hostId, myUserId} = call;
  if (action === 'start') {
    const isRecording = recState !== undefined && recState.start_at > recState.end_at;
    if (isRecording || hostId !== myUserId) {
      return isRecording ? 'startInProgress' : 'startForbidden';
    }
    await startCallRecording(call);
    return 'handled';
  }
  if (action === 'stop') {
    // A recording that is still being prepared can be stopped, too.
    const canStop = recState !== undefined && recState.end_at <= recState.start_at;
    if (!canStop || hostId !== myUserId) {
      return canStop ? 'stopForbidden' : 'stopNothing';
    }
    await stopCallRecording(call);
    return 'handled';
  }
  return 'unknown';
}
