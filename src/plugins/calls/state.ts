import type {UserModel} from '@/database/models/user';
import type {CallsPolicy} from '@/database/queries/channel_rights';
import type {AudioRoute} from '@/platform/calls';
import type {CallReaction, CallsVersion, RawCallJob, RawCallsConfig} from '@/types/call';
import {perServer} from '@/utils/per_server';
import {ownOnly, without} from '@/utils/records';
import {createServerStore, createStore, type ServerStore} from '@/utils/store';

// Records in these stores are replaced and never changed, so they can be compared by identity.

export type CallsConfig = RawCallsConfig &
  CallsPolicy & {
    version?: CallsVersion;
    last_retrieved_at?: number;
  };

export type CallsState = {
  myUserId: string;
  /** The keys are channel ids. */
  calls: Record<string, Call>;
  /** The channels in which calls were expressly switched on or off. */
  enabled: Record<string, boolean>;
};

type ChannelsWithCalls = Readonly<Record<string, true>>;

export type Call = {
  id: string;
  channelId: string;
  startTime: number;
  threadId: string;
  ownerId: string;
  hostId: string;
  /** The session that shares its screen, or empty. */
  screenOn: string;
  sessions: Record<string, CallSession>;
  /** The users who have dismissed the invitation. */
  dismissed: Record<string, boolean>;
  recState?: RawCallJob;
  capState?: RawCallJob;
};

/** A participant's device. Somebody who joins on two devices has two sessions. */
export type CallSession = {
  userId: string;
  sessionId: string;
  muted: boolean;
  /** When the hand went up; 0 while it is down. */
  raisedHand: number;
  reaction?: CallReaction;
  /** Only `useCurrentCallView` fills it in. */
  userModel?: UserModel;
};

/** The call that this device has joined or is joining. */
export type CurrentCall = Call & {
  serverUrl: string;
  myUserId: string;
  /** Empty until the call is connected. */
  mySessionId: string;
  connected: boolean;
  /** Whether this device's own microphone is closed. What the server says of the session may be late. */
  isMuted: boolean;
  /** The sessions that are talking. */
  voiceOn: Record<string, true>;
  screenShareURL: string;
  /** The newest first. */
  reactionStream: ReactionStreamEntry[];
  /** The keys are session ids. */
  captions: Record<string, LiveCaption>;
  callQualityAlert: boolean;
  callQualityAlertDismissed: number;
  micPermissionsErrorDismissed: boolean;
  audioDeviceInfo: AudioRoute;
};

export type ReactionStreamEntry = {name: string; literal?: string; count: number; latestTimestamp: number};

type LiveCaption = {captionId: string; sessionId: string; userId: string; text: string};

type GlobalCallsState = {micPermissionsGranted: boolean; joiningChannelId: string | null};

type IncomingCalls = {
  /** The calls of all servers, the earliest first. */
  incomingCalls: IncomingCall[];
  currentRingingCallId?: string;
};

export type IncomingCall = {
  serverUrl: string;
  myUserId: string;
  callID: string;
  callerID: string;
  callerModel?: UserModel;
  channelID: string;
  startAt: number;
  type: 'DM' | 'GM';
};

/** Stands for a call that the server does not know yet, because the user is just starting it. */
export const DefaultCall: Call = {
  id: '',
  channelId: '',
  startTime: 0,
  threadId: '',
  ownerId: '',
  hostId: '',
  screenOn: '',
  sessions: {},
  dismissed: {},
};

export const DefaultCurrentCall = {
  connected: false,
  isMuted: true,
  mySessionId: '',
  voiceOn: {},
  screenShareURL: '',
  reactionStream: [],
  captions: {},
  callQualityAlert: false,
  callQualityAlertDismissed: 0,
  micPermissionsErrorDismissed: false,
  audioDeviceInfo: {availableAudioDeviceList: []},
} satisfies Partial<CurrentCall>;

const configs = createServerStore<CallsConfig>({pluginEnabled: false, DefaultEnabled: false, AllowEnableCalls: false});
const states = createServerStore<CallsState>({myUserId: '', calls: ownOnly({}), enabled: ownOnly({})});
const channelsWithCalls = createServerStore<ChannelsWithCalls>(ownOnly({}));

export const {
  get: getCallsConfig,
  set: setCallsConfig,
  observe: observeCallsConfig,
  useValue: useCallsConfig,
} = accessTo(configs);

export const {
  get: getCallsState,
  set: setCallsState,
  useValue: useCallsState,
} = accessTo(states, (state) => ({
  ...state,
  calls: ownOnly(state.calls),
  enabled: ownOnly(state.enabled),
}));

/** A part of `CallsState` for views that need not be drawn again for the rest. */
export const {
  get: getChannelsWithCalls,
  set: setChannelsWithCalls,
  observe: observeChannelsWithCalls,
  useValue: useChannelsWithCalls,
} = accessTo(channelsWithCalls, ownOnly);

export const {
  get: getCurrentCall,
  set: setCurrentCall,
  observe: observeCurrentCall,
  useValue: useCurrentCall,
} = createStore<CurrentCall | null>(null);

export const {
  get: getGlobalCallsState,
  set: setGlobalCallsState,
  useValue: useGlobalCallsState,
} = createStore<GlobalCallsState>({micPermissionsGranted: false, joiningChannelId: null});

export const {
  get: getIncomingCalls,
  set: setIncomingCalls,
  useValue: useIncomingCalls,
} = createStore<IncomingCalls>({incomingCalls: []});

type StateChange = (state: CallsState) => CallsState;

/** For each request about the server's calls that is under way, in the order of sending: what has changed since. */
const laterChanges = perServer(() => new Set<StateChange[]>());

/** The request whose answer is being stored. */
let answered: StateChange[] | undefined;

/** Changes what is known of a server's calls. Everything that does so goes through here. */
export function changeCallsState(serverUrl: string, change: StateChange): void {
  for (const changes of laterChanges.get(serverUrl)) {
    // The answers to this request and to those sent after it are newer than the one that is being stored.
    if (changes === answered) {
      break;
    }
    changes.push(change);
  }
  const state = getCallsState(serverUrl);
  const changed = change(state);
  if (changed === state) {
    return;
  }
  setCallsState(serverUrl, changed);
  const channelIds = Object.keys(changed.calls);
  if (channelIds.join() !== Object.keys(getChannelsWithCalls(serverUrl)).join()) {
    setChannelsWithCalls(serverUrl, Object.fromEntries(channelIds.map((id) => [id, true])));
  }
}

/**
 * Asks the server about its calls. `store` gets the answer with what events have told since the request was sent, since
 * the server may have answered before that happened.
 */
export async function askAboutCalls<T>(
  serverUrl: string,
  ask: () => Promise<CallsState>,
  store: (state: CallsState) => T,
): Promise<T> {
  const changes: StateChange[] = [];
  const running = laterChanges.get(serverUrl).add(changes);
  try {
    const answer = await ask();
    answered = changes;
    return store(changes.reduce((state, change) => change(state), answer));
  } finally {
    answered = undefined;
    running.delete(changes);
  }
}

/**
 * Changes the channel's call, and the current call if it is the same one. `change` returns the given call when nothing
 * changes. `changeCurrent` is for fields that only the current call has. The last one to leave ends the call.
 */
export function changeCall(
  serverUrl: string,
  channelId: string,
  change: <T extends Call>(call: T) => T,
  changeCurrent: (call: CurrentCall) => CurrentCall = change,
): void {
  const before = getCallsState(serverUrl).calls[channelId];
  changeCallsState(serverUrl, (state) => {
    const call = state.calls[channelId];
    const changed = call && change(call);
    if (changed === call) {
      return state;
    }
    const isLeftByAll = hasSessions(call) && !hasSessions(changed);
    return {
      ...state,
      calls: isLeftByAll ? without(state.calls, channelId) : {...state.calls, [channelId]: changed},
    };
  });
  if (getCallsState(serverUrl).calls[channelId] !== before) {
    changeCurrentCall({serverUrl, channelId}, changeCurrent);
  }
}

const hasSessions = ({sessions}: Call) => Object.keys(sessions).length > 0;

/** Names the server, too, since the screen can show another one during a call. */
export type CallPlace = Pick<CurrentCall, 'serverUrl' | 'channelId'>;

/** Does nothing when the current call is elsewhere. Observers are not told when nothing has changed. */
export function changeCurrentCall(place: Partial<CallPlace>, change: (call: CurrentCall) => CurrentCall): void {
  const call = currentCallIn(place);
  const changed = call && change(call);
  if (changed && changed !== call) {
    setCurrentCall(changed);
  }
}

/**
 * The current call, if it is at `place`. The server is compared, too, because two servers can have a channel with the
 * same id. A key whose value is undefined, as from an event without that id, fits no call.
 */
export function currentCallIn(place: Partial<CallPlace>): CurrentCall | undefined {
  const call = getCurrentCall();
  const isThere =
    call &&
    (!('serverUrl' in place) || place.serverUrl === call.serverUrl) &&
    (!('channelId' in place) || place.channelId === call.channelId);
  return isThere ? call : undefined;
}

function accessTo<T>(store: ServerStore<T>, kept = (value: T) => value) {
  return {
    get: (serverUrl: string) => store.of(serverUrl).get(),
    set: (serverUrl: string, value: T) => store.of(serverUrl).set(kept(value)),
    observe: (serverUrl: string) => store.of(serverUrl).observe(),
    useValue: (serverUrl: string) => store.of(serverUrl).useValue(),
  };
}
