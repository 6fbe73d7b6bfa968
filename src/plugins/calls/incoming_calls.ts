import {firstValueFrom} from 'rxjs';

import {requestAction} from '@/actions/frame';
import {Calls, ChannelType} from '@/constants/call';
import {General} from '@/constants/general';
import {findServerDatabase} from '@/database/manager/open_databases';
import {getChannelById, observeIsMutedSetting} from '@/database/queries/channel';
import {getCurrentUser, getUserById} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {type AppStateName, appState} from '@/platform/app_state';
import {device} from '@/platform/device';
import {ringtones} from '@/platform/media';
import {isDMorGM} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {logDebug} from '@/utils/log';
import {callsRing, getRingtone, ringtoneSound} from '@/utils/notify_props';
import {perServer} from '@/utils/per_server';
import {isPresent} from '@/utils/type_tests';

import {
  type Call,
  changeCall,
  currentCallIn,
  getCallsConfig,
  getCallsState,
  getCurrentCall,
  getIncomingCalls,
  type IncomingCall,
  setIncomingCalls,
} from './state';

/**
 * The newest calls, which alone have a bar and ring. More bars would push the pages off a phone's screen, and the other
 * calls can be joined from their conversations.
 */
export const MAX_INVITATIONS = 3;

/** The ids of calls that have rung. They never ring again. */
const rungCalls = perServer(() => new Set<string>());

/**
 * Lists the calls that invite the user: those that others began in a direct or group conversation, on a server that
 * rings. With `replace`, earlier invitations of the server are removed.
 */
export async function processIncomingCalls(serverUrl: string, calls: readonly Call[], {replace = false} = {}) {
  const database = findServerDatabase(serverUrl);
  if (!database || !getCallsConfig(serverUrl).EnableRinging) {
    return;
  }
  const invitations = await Promise.all(calls.map((call) => readInvitation(serverUrl, database, call)));
  // A call can have ended, been joined or been dismissed while the database was read.
  const open = invitations.filter(isPresent).filter(isStillOpen);
  const {incomingCalls} = getIncomingCalls();
  const kept = incomingCalls.filter(
    (listed) => listed.serverUrl !== serverUrl || !(replace || open.some(({callID}) => callID === listed.callID)),
  );
  if (open.length > 0 || kept.length < incomingCalls.length) {
    listIncomingCalls([...open, ...kept].sort((a, b) => a.startAt - b.startAt));
  }
}

async function readInvitation(serverUrl: string, database: Database, call: Call): Promise<IncomingCall | undefined> {
  const {myUserId} = getCallsState(serverUrl);
  const {id: callID, channelId: channelID, ownerId: callerID, startTime: startAt} = call;
  const channel = await getChannelById(database, channelID);
  if (!channel) {
    logDebug('calls: processIncomingCalls could not find channel by id', channelID, 'for serverUrl', serverUrl);
  }
  if (!channel || !isDMorGM(channel) || callerID === myUserId) {
    return undefined;
  }
  const callerModel = await getUserById(database, callerID);
  const type = channel.type === General.DM_CHANNEL ? ChannelType.DM : ChannelType.GM;
  return {serverUrl, myUserId, callID, callerID, callerModel, channelID, startAt, type};
}

function isStillOpen({serverUrl, myUserId, callID, channelID}: IncomingCall) {
  const call = getCallsState(serverUrl).calls[channelID];
  return call?.id === callID && !call.dismissed[myUserId] && currentCallIn({serverUrl})?.id !== callID;
}

/** The user does not want to join: the call's invitation goes, here and on the user's other devices. */
export function dismissIncomingCall(serverUrl: string, callId: string, channelId: string) {
  removeIncomingCall(serverUrl, callId, channelId);
  return requestAction('dismissIncomingCall', serverUrl, (client) =>
    getCallsConfig(serverUrl).EnableRinging ? client.dismissCall(channelId) : Promise.resolve({}),
  );
}

/** Removes the invitation and marks the call as dismissed, on this device only. */
export function removeIncomingCall(serverUrl: string, callId: string, channelId?: string): void {
  if (!getCallsConfig(serverUrl).EnableRinging) {
    return;
  }
  removeIncomingCalls((call) => call.serverUrl === serverUrl && call.callID === callId);

  changeCall(serverUrl, channelId ?? getChannelIdFromCallId(serverUrl, callId) ?? '', (call) => ({
    ...call,
    dismissed: {...call.dismissed, [getCallsState(serverUrl).myUserId]: true},
  }));
}

/** Removes the invitations alone, for calls that are over or forgotten. */
export function removeIncomingCalls(isOver: (call: IncomingCall) => boolean): void {
  const {incomingCalls} = getIncomingCalls();
  if (incomingCalls.some(isOver)) {
    listIncomingCalls(incomingCalls.filter((call) => !isOver(call)));
  }
}

/** Also stops the ringing when its call is no longer in the list. */
function listIncomingCalls(incomingCalls: IncomingCall[]) {
  setIncomingCalls({...getIncomingCalls(), incomingCalls});
  if (!incomingCalls.some(({callID}) => callID === getIncomingCalls().currentRingingCallId)) {
    stopRinging();
  }
}

function getChannelIdFromCallId(serverUrl: string, callId: string): string | undefined {
  return Object.values(getCallsState(serverUrl).calls).find(({id}) => id === callId)?.channelId;
}

/** A call rings only once, for a limited time, and never beside another one. */
export async function playIncomingCallsRinging(serverUrl: string, callId: string, userStatus: string): Promise<void> {
  const ringtone = mayRing(serverUrl, callId, userStatus) && (await getSound(serverUrl, callId));
  // Another call may have begun to ring while the setting was read.
  if (!ringtone || !mayRing(serverUrl, callId, userStatus)) {
    return;
  }
  rungCalls.get(serverUrl).add(callId);
  setIncomingCalls({...getIncomingCalls(), currentRingingCallId: callId});
  startDetached(ringtones.start(ringtone, Calls.RING_LENGTH / 1000), 'Ringing');
  setTimeout(() => {
    if (getIncomingCalls().currentRingingCallId === callId) {
      stopRinging();
    }
  }, Calls.RING_LENGTH);
}

function mayRing(serverUrl: string, callId: string, userStatus: string) {
  const {incomingCalls, currentRingingCallId} = getIncomingCalls();
  return (
    appState.current() === 'active' &&
    userStatus !== General.DND &&
    userStatus !== General.OUT_OF_OFFICE &&
    !currentRingingCallId &&
    !rungCalls.get(serverUrl).has(callId) &&
    incomingCalls.slice(-MAX_INVITATIONS).some((call) => call.serverUrl === serverUrl && call.callID === callId) &&
    !getCurrentCall()
  );
}

/** The user's ringtone, or undefined when the user wants no sound, or none from this conversation. */
async function getSound(serverUrl: string, callId: string): Promise<string | undefined> {
  const database = findServerDatabase(serverUrl);
  const props = database && (await getCurrentUser(database))?.notifyProps;
  if (!props || !callsRing(props)) {
    return undefined;
  }
  const channelId = getChannelIdFromCallId(serverUrl, callId) ?? '';
  const isMuted = await firstValueFrom(observeIsMutedSetting(database, channelId));
  return isMuted ? undefined : ringtoneSound(getRingtone(props));
}

export function stopRinging(): void {
  if (getIncomingCalls().currentRingingCallId) {
    silence();
  }
}

function silence() {
  startDetached(ringtones.stop(), 'Ending the ringing');
  setIncomingCalls({...getIncomingCalls(), currentRingingCallId: undefined});
}

let lastState: AppStateName | undefined;

/** Ends the ringing when another app comes to the front. The calls that waited for that end do not ring either. */
export function callsOnAppStateChange(state: AppStateName): void {
  if (state === lastState || !device.isMainActivity()) {
    return;
  }
  lastState = state;
  if (state !== 'active') {
    const {incomingCalls, currentRingingCallId} = getIncomingCalls();
    const waiting = currentRingingCallId ? incomingCalls : [];
    waiting.forEach(({serverUrl, callID}) => rungCalls.get(serverUrl).add(callID));
    silence();
  }
}
