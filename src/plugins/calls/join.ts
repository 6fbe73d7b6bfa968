import {defineMessages, type IntlShape} from 'react-intl';

import type {ActionResult} from '@/actions/frame';
import {findServerDatabase} from '@/database/manager/open_databases';
import {getChannelById} from '@/database/queries/channel';
import {getCurrentUser} from '@/database/queries/user';
import {askYesOrNo} from '@/managers/alerts';
import {WebsocketManager} from '@/managers/websocket/manager';
import {announce} from '@/platform/announcer';
import {isDMorGM} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {getFullErrorMessage} from '@/utils/errors';
import {logDebug} from '@/utils/log';
import {newestRun} from '@/utils/newest_run';
import {isSystemAdmin} from '@/utils/user';

import {
  alertEndOfCall,
  contactAdminAlert,
  errorAlert,
  noMicrophoneAlert,
  showLimitRestrictedAlert,
  unmuteFailedAlert,
} from './alerts';
import {isCallFull} from './channel_state';
import {callOverErr, newConnection} from './connection';
import {
  myselfLeftCall,
  newCurrentCall,
  noteMicrophone,
  processMeanOpinionScore,
  setAudioDeviceInfo,
  setCurrentCallConnected,
  setJoiningChannelId,
  setMicPermissionsGranted,
  setScreenShareURL,
} from './current_call';
import {leaveCall} from './in_call';
import {dismissIncomingCall, stopRinging} from './incoming_calls';
import {liveConnection} from './live_connection';
import {checkIsCallsPluginEnabled, loadCallForChannel, loadConfig} from './load';
import {hasBluetoothPermission, hasMicrophonePermission} from './microphone';
import {needsRecordingAlert, takeRecordingAlert} from './recording_locks';
import {showRecordingAlerts} from './recording_notices';
import {followCallThread} from './server_calls';
import {
  type CurrentCall,
  getCallsConfig,
  getCallsState,
  getChannelsWithCalls,
  getCurrentCall,
  getGlobalCallsState,
} from './state';

const messages = defineMessages({
  ended: {id: 'mobile.calls_call_ended', defaultMessage: 'Call ended'},
  joined: {id: 'mobile.calls_joined', defaultMessage: 'You are in the call'},
  microphoneOff: {id: 'mobile.calls_microphone_off', defaultMessage: 'Microphone off'},
  microphoneOn: {id: 'mobile.calls_microphone_on', defaultMessage: 'Microphone on'},
  notEnabled: {id: 'mobile.calls_not_available_title', defaultMessage: 'Calls is not enabled'},
});

type JoinOptions = {
  channelId: string;
  intl: IntlShape;
  /** The title of a new call. */
  title?: string;
  /** The root post of the thread that is to hold the call. */
  rootId?: string;
};

const shownJoins = newestRun();

/** For every button that joins or starts a call. Until it resolves, the posts about the call show "Joining". */
export async function joinFromView(serverUrl: string, options: JoinOptions): Promise<void> {
  const {channelId, intl} = options;
  if (getGlobalCallsState().joiningChannelId === channelId) {
    return;
  }
  if (isCallFull(serverUrl, channelId)) {
    showLimitRestrictedAlert(getCallsConfig(serverUrl).MaxCallParticipants, intl);
    return;
  }
  const isNewest = shownJoins.begin();
  setJoiningChannelId(channelId);
  try {
    await leaveAndJoinWithAlert(serverUrl, options);
  } finally {
    if (isNewest()) {
      setJoiningChannelId(null);
    }
  }
}

/** Asks all questions first, and shows an alert when joining fails. Resolves to whether the call was joined. */
export async function leaveAndJoinWithAlert(serverUrl: string, options: JoinOptions): Promise<boolean> {
  const {channelId, intl} = options;
  // Goes by what the screen showed when the user pressed "Join" or "Start".
  const isNew = !getChannelsWithCalls(serverUrl)[channelId];
  const user = await getMyself(serverUrl);
  const current = getCurrentCall();
  if (!user || (current && !(await askToSwitch(current, serverUrl, options)))) {
    return false;
  }
  if (isNew && !isSystemAdmin(user.roles) && !(await askWhetherOn(serverUrl, options))) {
    return false;
  }

  // Asks the server now, while the user still answers questions.
  const check = checkIsCallsPluginEnabled(serverUrl);
  const running = isNew ? undefined : loadCallForChannel(serverUrl, channelId);
  needsRecordingAlert();
  takeRecordingAlert('willBePosted');
  await hasBluetoothPermission();
  const hasMicrophone = await hasMicrophonePermission();
  setMicPermissionsGranted(hasMicrophone);

  const channel = await getChannel(serverUrl, channelId);
  const isConversation = channel !== undefined && isDMorGM(channel);
  const ringing = getCallsState(serverUrl).calls[channelId];
  if (ringing && isConversation) {
    startDetached(dismissIncomingCall(serverUrl, ringing.id, channelId), 'Ending the ringing of a call');
  }

  const speaksAtOnce = isConversation && hasMicrophone;
  const joining = {...options, check, running, myUserId: user.id, hasMicrophone, speaksAtOnce};
  const result = await joinCall(serverUrl, joining);
  if ('error' in result) {
    if (result.error !== callOverErr) {
      errorAlert(result.error, intl);
    }
    return false;
  }
  return true;
}

/** Whether calls are on in the channel. If not, an alert tells the user. */
async function askWhetherOn(serverUrl: string, {channelId, intl}: JoinOptions): Promise<boolean> {
  const isOn = () => getCallsState(serverUrl).enabled[channelId] || getCallsConfig(serverUrl).DefaultEnabled;
  if (isOn()) {
    return true;
  }
  // Right after the start of the app the server's settings may not have come yet.
  const settings = await loadConfig(serverUrl);
  if ('error' in settings) {
    errorAlert(settings.error, intl);
    return false;
  }
  if (!isOn()) {
    contactAdminAlert(intl);
  }
  return isOn();
}

const joins = newestRun();

type Joining = JoinOptions & {
  /** Resolves to whether the server has the calls plugin. */
  check: ReturnType<typeof checkIsCallsPluginEnabled>;
  /** Resolves when the state of a call that others have begun is known. Undefined for a new call. */
  running?: Promise<unknown>;
  myUserId: string;
  hasMicrophone: boolean;
  speaksAtOnce: boolean;
};

/** Leaves the present call, if any, and joins another. Fails with `callOverErr` if the new call was left meanwhile. */
async function joinCall(
  serverUrl: string,
  {channelId, intl, title, rootId, check, running, myUserId, hasMicrophone, speaksAtOnce}: Joining,
): Promise<ActionResult> {
  const isNewest = joins.begin();
  const [plugin] = await Promise.all([check, running]);
  if (!isNewest()) {
    return {error: callOverErr};
  }
  if ('error' in plugin) {
    return plugin;
  }
  if (!plugin.data) {
    return {error: {intl: messages.notEnabled}};
  }
  // The others may have hung up while the user answered questions, or while the device slept. The server would begin a
  // new call, and ring them.
  if (running && !getChannelsWithCalls(serverUrl)[channelId]) {
    return {error: {intl: messages.ended}};
  }

  leaveCall();
  newCurrentCall(serverUrl, channelId, myUserId);
  stopRinging();
  const notices = showRecordingAlerts(intl);
  const connection = newConnection({
    serverUrl,
    channelId,
    hasMicrophonePermission: hasMicrophone,
    speaksAtOnce,
    intl,
    title,
    threadId: rootId,
    onClose(reason) {
      const wasConnected = getCurrentCall()?.connected;
      liveConnection.current = undefined;
      notices.unsubscribe();
      startDetached(myselfLeftCall(), 'Leaving the screen of a call');
      WebsocketManager.scheduleBackgroundCloseIfNeeded();
      if (reason) {
        logDebug('calls: error on close', getFullErrorMessage(reason));
        alertEndOfCall(reason, intl);
      } else if (wasConnected) {
        announce(intl.formatMessage(messages.ended));
      }
    },
    onScreenShare: setScreenShareURL,
    onAudioRoute: setAudioDeviceInfo,
    onQuality: processMeanOpinionScore,
    onMicrophone(isOpen) {
      // Announces changes only: after a break of the line, an open microphone opens again. A host can mute, too.
      if (getCurrentCall()?.isMuted === isOpen) {
        announce(intl.formatMessage(isOpen ? messages.microphoneOn : messages.microphoneOff));
      }
      noteMicrophone(isOpen);
    },
    onNoMicrophone: () => noMicrophoneAlert(intl),
    onUnmuteFailed: () => unmuteFailedAlert(intl),
  });
  liveConnection.current = connection;
  try {
    setCurrentCallConnected(serverUrl, channelId, await connection.connect());
  } catch (error) {
    logDebug('calls: could not join', getFullErrorMessage(error));
    return {error};
  }
  announce(intl.formatMessage(messages.joined));
  if (!speaksAtOnce) {
    announce(intl.formatMessage(messages.microphoneOff));
  }
  const call = getCallsState(serverUrl).calls[channelId];
  if (call) {
    startDetached(followCallThread(serverUrl, call), 'Following the thread of a call');
  }
  return {};
}

async function askToSwitch(current: CurrentCall, serverUrl: string, {channelId, intl}: JoinOptions) {
  const left = await getChannel(current.serverUrl, current.channelId);
  const joined = await getChannel(serverUrl, channelId);
  const names = {leaveChannelName: left?.displayName ?? '', joinChannelName: joined?.displayName ?? ''};
  return askYesOrNo(intl, {
    title: {
      id: 'mobile.leave_and_join_title',
      defaultMessage: 'Are you sure you want to switch to a different call?',
    },
    question: getChannelsWithCalls(serverUrl)[channelId]
      ? intl.formatMessage(
          {
            id: 'mobile.leave_and_join_message',
            defaultMessage:
              'You are already on a channel call in ~{leaveChannelName}. Do you want to leave your current call and join the call in ~{joinChannelName}?',
          },
          names,
        )
      : intl.formatMessage(
          {
            id: 'mobile.leave_and_create_message',
            defaultMessage:
              'You are already on a channel call in ~{leaveChannelName}. Do you want to leave your current call and start a new call in ~{joinChannelName}?',
          },
          names,
        ),
    yes: {id: 'mobile.leave_and_join_confirmation', defaultMessage: 'Leave & Join'},
  });
}

async function getMyself(serverUrl: string) {
  const database = findServerDatabase(serverUrl);
  return database && getCurrentUser(database);
}

async function getChannel(serverUrl: string, channelId: string) {
  const database = findServerDatabase(serverUrl);
  return database && getChannelById(database, channelId);
}
