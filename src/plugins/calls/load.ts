import {type ActionResult, requestAction} from '@/actions/frame';
import {fetchPluginManifest} from '@/actions/remote/plugin';
import {fetchUsersByIds} from '@/actions/remote/user';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {Calls} from '@/constants/call';
import {CALLS_PLUGIN_ID} from '@/constants/plugins';
import type {RawCall, RawCallJob, RawChannelCall} from '@/types/call';
import {startDetached} from '@/utils/detached';
import {ownOnly} from '@/utils/records';

import {processIncomingCalls} from './incoming_calls';
import {setCallForChannel, setCalls, setChannelEnabled, setConfig, setPluginEnabled} from './server_calls';
import {type Call, type CallSession, type CallsState, getCallsConfig, getCallsState, askAboutCalls} from './state';

/** Resolves when both loads have been started. Without the plugin there are no calls, whatever was known of them. */
export async function loadConfigAndCalls(
  serverUrl: string,
  userId: string,
  groupLabel?: RequestGroupLabel,
): Promise<void> {
  const check = await checkIsCallsPluginEnabled(serverUrl);
  if ('error' in check) {
    return;
  }
  if (check.data) {
    startDetached(loadConfig(serverUrl, {force: true, groupLabel}), 'Loading the settings of calls');
    startDetached(loadCalls(serverUrl, userId, groupLabel), 'Loading the calls');
  } else {
    await setCalls(serverUrl, userId, {}, {});
  }
}

/** Asks whether the server runs the calls plugin. */
export async function checkIsCallsPluginEnabled(serverUrl: string): Promise<ActionResult<{data: boolean}>> {
  const result = await fetchPluginManifest(serverUrl, CALLS_PLUGIN_ID);
  if ('error' in result) {
    return result;
  }
  const isEnabled = result.manifest !== undefined;
  if (isEnabled !== getCallsConfig(serverUrl).pluginEnabled) {
    setPluginEnabled(serverUrl, isEnabled);
  }
  return {data: isEnabled};
}

/** Asks the plugin whether this user may have calls. Fails on a server without the plugin. */
export function checkAreCallsEnabled(serverUrl: string) {
  return requestAction('checkAreCallsEnabled', serverUrl, async (client) => ({data: await client.getEnabled()}));
}

type LoadOptions = {force?: boolean; groupLabel?: RequestGroupLabel};

export function loadConfig(serverUrl: string, {force = false, groupLabel}: LoadOptions = {}) {
  return requestAction('loadConfig', serverUrl, async (client) => {
    const startedAt = Date.now();
    if (force || startedAt - (getCallsConfig(serverUrl).last_retrieved_at ?? 0) >= Calls.RefreshConfigMillis) {
      const [config, version] = await Promise.all([client.getCallsConfig(groupLabel), client.getVersion(groupLabel)]);
      const rangBefore = getCallsConfig(serverUrl).EnableRinging;
      setConfig(serverUrl, {...config, version, last_retrieved_at: startedAt});
      if (!rangBefore) {
        // The calls may have come before the settings. Whether they ring is known only now.
        await processIncomingCalls(serverUrl, Object.values(getCallsState(serverUrl).calls));
      }
    }
    return {data: getCallsConfig(serverUrl)};
  });
}

function loadCalls(serverUrl: string, myUserId: string, groupLabel?: RequestGroupLabel) {
  return requestAction('loadCalls', serverUrl, (client) =>
    askAboutCalls(
      serverUrl,
      async () => readCalls(myUserId, await client.getCalls(groupLabel)),
      ({calls, enabled}) => {
        fetchParticipants(serverUrl, Object.values(calls));
        startDetached(setCalls(serverUrl, myUserId, calls, enabled), 'Storing the calls');
        return {data: {calls, enabled}};
      },
    ),
  );
}

export function loadCallForChannel(serverUrl: string, channelId: string) {
  return requestAction('loadCallForChannel', serverUrl, (client) =>
    askAboutCalls(
      serverUrl,
      async () => {
        const answer = await client.getCallForChannel(channelId);
        return readCalls(getCallsState(serverUrl).myUserId, [{...answer, channel_id: channelId}]);
      },
      ({calls: {[channelId]: call}, enabled: {[channelId]: enabled}}) => {
        fetchParticipants(serverUrl, call ? [call] : []);
        setCallForChannel(serverUrl, channelId, call, enabled);
        return {data: {call, enabled}};
      },
    ),
  );
}

/** Switches calls on or off in the channel, for everybody. */
export function enableChannelCalls(serverUrl: string, channelId: string, isEnabled: boolean) {
  return requestAction('enableChannelCalls', serverUrl, async (client) => {
    const answer = await client.enableChannelCalls(channelId, isEnabled);
    if (answer.enabled === isEnabled) {
      setChannelEnabled(serverUrl, channelId, isEnabled);
    }
    return {};
  });
}

export function createCall(channelId: string, call: RawCall): Call {
  const sessions = Object.values(call.sessions ?? {}).map((session): CallSession => ({
    userId: session.user_id,
    sessionId: session.session_id,
    muted: !session.unmuted,
    raisedHand: session.raised_hand ?? 0,
  }));
  return {
    id: call.id,
    channelId,
    startTime: call.start_at,
    threadId: call.thread_id,
    ownerId: call.owner_id,
    hostId: call.host_id,
    screenOn: call.screen_sharing_session_id ?? '',
    sessions: Object.fromEntries(sessions.map((session) => [session.sessionId, session])),
    dismissed: call.dismissed_notification ?? {},
    recState: call.recording ? readJob(call.recording) : undefined,
    capState: call.live_captions ? readJob(call.live_captions) : undefined,
  };
}

/** A time that has not come yet may be missing. */
export function readJob(job: Partial<RawCallJob>): RawCallJob {
  return {init_at: 0, start_at: 0, end_at: 0, ...job};
}

function readCalls(myUserId: string, answer: readonly RawChannelCall[]): CallsState {
  const calls = answer.flatMap(({channel_id: id, call}) => (call ? [[id, createCall(id, call)] as const] : []));
  const enabled = answer.flatMap(({channel_id: id, enabled}) =>
    enabled === undefined ? [] : [[id, enabled] as const],
  );
  return {myUserId, calls: ownOnly(Object.fromEntries(calls)), enabled: ownOnly(Object.fromEntries(enabled))};
}

function fetchParticipants(serverUrl: string, calls: Call[]) {
  const userIds = calls.flatMap(({sessions}) => Object.values(sessions).map(({userId}) => userId));
  if (userIds.length > 0) {
    startDetached(fetchUsersByIds(serverUrl, userIds), 'Fetching the people in calls');
  }
}
