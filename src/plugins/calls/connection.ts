import {zlibSync} from 'fflate';
import {defineMessage, defineMessages, type IntlShape} from 'react-intl';

import {NetworkManager} from '@/client/network_manager';
import type {Client} from '@/client/rest';
import {SECOND} from '@/constants/durations';
import {getServerCredentials} from '@/database/credentials';
import {appState} from '@/platform/app_state';
import {
  type AudioDevice,
  type AudioRoute,
  callAudio,
  callMedia,
  callService,
  callsStack,
  type CallStream,
  type RtcStack,
} from '@/platform/calls';
import {startBackgroundTimer} from '@/platform/time';
import type {Subscription, Timer} from '@/platform/types';
import type {CallsVersion, IceServer, RawCallsConfig} from '@/types/call';
import {startDetached} from '@/utils/detached';
import {getFullErrorMessage} from '@/utils/errors';
import {logDebug, logError, logWarning} from '@/utils/log';
import {newestRun} from '@/utils/newest_run';

import {AudioRouting} from './audio_routing';
import {reportCandidatePairs} from './candidate_report';
import {hasDCSignalingLockSupport} from './data_channel';
import {callLostErr} from './in_call';
import type {CallConnection} from './live_connection';
import {RTCMonitor} from './monitor';
import {canReceiveVideo, RTCPeer} from './peer';
import {WebSocketClient, wsReconnectionTimeoutErr} from './signalling';
import {Voice} from './voice';

/** How long the server may take to let the user into the call, and after that the sound to be connected. */
const OPENING_TIMEOUT = 15 * SECOND;
const PEER_TIMEOUT = 5 * SECOND;

const MONITOR_INTERVAL = 10 * SECOND;

const [WORST_SCORE, BEST_SCORE] = [1, 4.5];

const notice = defineMessages({
  channelName: {id: 'mobile.calls.foreground_service.channel_name', defaultMessage: 'Tavrinelle Calls'},
  channelDescription: {
    id: 'mobile.calls.foreground_service.channel_description',
    defaultMessage: 'Keeps the microphone active while a call is in progress',
  },
  title: {id: 'mobile.calls.foreground_service.title', defaultMessage: 'Tavrinelle'},
  text: {id: 'mobile.calls.foreground_service.text', defaultMessage: 'Call in progress'},
});

const CANNOT_CONNECT = defineMessage({
  id: 'mobile.calls_cannot_connect',
  defaultMessage: 'The app was unable to connect to the call.',
});

export type ConnectionOptions = {
  serverUrl: string;
  channelId: string;
  /** Whether the microphone may be opened at once. */
  hasMicrophonePermission: boolean;
  /** Whether the user joins with an open microphone instead of muted. */
  speaksAtOnce?: boolean;
  intl: IntlShape;
  /** The title of a call that begins with this connection. */
  title?: string;
  threadId?: string;
  onClose: (reason?: Error) => void;
  onScreenShare: (streamUrl: string) => void;
  onAudioRoute: (route: AudioRoute) => void;
  /** The mean opinion score of the sound, from 1 to 4.5. */
  onQuality: (score: number) => void;
  /** Whether the others can hear the microphone, also while the line to the server is down. */
  onMicrophone: (isOpen: boolean) => void;
  /** The microphone could not be opened or was lost, so the user can only listen. */
  onNoMicrophone: () => void;
  /** The user wanted to speak, but the microphone could not be sent and stays muted. */
  onUnmuteFailed: () => void;
};

/** The call was left, or had ended, before it had sound. */
export const callOverErr = new Error('the call is over');

type Server = {client: Client; stack: RtcStack; settings: Promise<[RawCallsConfig, CallsVersion]>};

/** Opens nothing until `connect`, so that the caller can keep it first, and end it at any time. */
export function newConnection(options: ConnectionOptions): CallConnection {
  return new Connection(options);
}

type Message = Parameters<WebSocketClient['send']>;

class Connection implements CallConnection {
  private socket?: WebSocketClient;
  private peer?: RTCPeer;
  private monitor?: RTCMonitor;
  private stopReport?: () => void;
  private routing?: AudioRouting;
  private remoteStreams: CallStream[] = [];
  private readonly voice: Voice;

  private isClosed = false;
  private unsent: Message[] = [];
  private isMicrophoneOpen = false;
  private readonly setups = newestRun();
  private hasSound = false;
  private soundTimer?: Timer;
  private returns?: Subscription;
  private readonly connected: Promise<string>;
  private setConnected: (sessionId: string) => void = () => {};
  private setFailed: (error: unknown) => void = () => {};

  constructor(private readonly options: ConnectionOptions) {
    this.voice = new Voice(options.speaksAtOnce ?? false, {
      ...options,
      onOpen: () => this.microphoneOpened(),
      onSpeak: () => this.monitor?.clearCache(),
      onMicrophone: (isOpen) => {
        this.isMicrophoneOpen = isOpen;
        options.onMicrophone(isOpen);
        this.tellMicrophone();
      },
    });
    this.connected = new Promise((resolve, reject) => {
      this.setConnected = resolve;
      this.setFailed = reject;
    });
    // A call may end without anybody having waited for `connected`. That must not count as an unhandled rejection.
    this.connected.catch(() => undefined);
  }

  connect(): Promise<string> {
    this.failWithoutSoundAfter(OPENING_TIMEOUT);
    this.open().catch((error: unknown) => this.fail(error));
    return this.connected;
  }

  disconnect(reason?: Error): void {
    if (this.isClosed) {
      return;
    }
    this.isClosed = true;
    this.setFailed(callOverErr);
    this.soundTimer?.cancel();
    this.returns?.remove();
    this.socket?.send('leave');
    this.socket?.close();
    this.voice.close();
    this.endPeer();
    this.routing?.stop();
    callAudio.stop();
    startDetached(callService.stop(), 'Ending the service of a call');
    this.options.onClose(reason);
  }

  initializeVoiceTrack(): Promise<void> {
    return this.voice.open();
  }

  mute(): void {
    this.voice.mute();
  }

  unmute(): Promise<void> {
    return this.voice.unmute();
  }

  raiseHand(): void {
    this.tell('raise_hand');
  }

  unraiseHand(): void {
    this.tell('unraise_hand');
  }

  sendReaction({name, unified}: {name: string; unified: string}): void {
    this.socket?.send('react', {data: JSON.stringify({name, unified})});
  }

  setUserSelectedAudioRoute(device: AudioDevice): void {
    this.routing?.choose(device);
  }

  private async open() {
    const {serverUrl} = this.options;
    const client = NetworkManager.getClient(serverUrl);
    // Fetches the settings while the socket opens.
    const settings = Promise.all([client.getCallsConfig(), client.getVersion()]);
    settings.catch((error: unknown) => this.fail(error));
    const [stack, credentials] = await Promise.all([callsStack(), getServerCredentials(serverUrl)]);
    if (this.isClosed) {
      return;
    }
    await callAudio.start().catch((error: unknown) => {
      throw cannotConnect('the audio session does not start', error);
    });
    if (this.isClosed) {
      return;
    }
    await this.openSocket(credentials?.token ?? '', {client, stack, settings});
    if (this.isClosed) {
      return;
    }
    this.routing = new AudioRouting(this.options.onAudioRoute);
    if (this.options.hasMicrophonePermission) {
      startDetached(this.voice.open(), 'Opening the microphone');
    }
  }

  private failWithoutSoundAfter(time: number) {
    this.soundTimer?.cancel();
    if (this.isClosed) {
      return;
    }
    const error = cannotConnect('there was no sound in time');
    this.soundTimer = startBackgroundTimer(time, () => this.fail(error));
  }

  private openSocket(token: string, server: Server) {
    const socket = new WebSocketClient(this.options.serverUrl, token);
    this.socket = socket;
    socket.on('open', () => startDetached(this.join(server), 'Joining a call'));
    socket.on('refuse', (text) => this.fail(new Error(text)));
    socket.on('reopen', (ids) => this.rejoin(ids));
    socket.on('join', () => startDetached(this.setUpPeer(server), 'Setting up the sound of a call'));
    socket.on('signal', (text) => startDetached(this.signal(text), 'A signal of the calls server'));
    socket.on('close', ({code, reason}) => {
      logDebug('calls: ws close, code:', code, 'reason:', reason);
      // Without this socket the sound may break off unnoticed, so the user is warned before the next measurement.
      this.options.onQuality(WORST_SCORE);
    });
    socket.on('error', (error) => {
      logDebug('calls: ws error', error);
      if (error === wsReconnectionTimeoutErr) {
        this.fail(cannotConnect('the line is lost', error));
      }
    });
    return socket.initialize();
  }

  /** Before there is sound, `connect` fails with the error. After that, `onClose` is told that the call was lost. */
  private fail(error: unknown) {
    this.setFailed(error);
    this.disconnect(this.hasSound ? callLostErr : undefined);
  }

  private async join({stack, settings}: Server) {
    const {channelId, title, threadId} = this.options;
    const [{EnableAV1, EnableSimulcast, EnableDCSignaling}] = await settings;
    this.socket?.send('join', {
      channelID: channelId,
      // Undefined keys are left out of the message.
      title: title || undefined,
      threadID: threadId || undefined,
      av1Support: Boolean(EnableAV1 && !EnableSimulcast && canReceiveVideo(stack, 'video/AV1')),
      dcSignaling: EnableDCSignaling,
    });
  }

  private rejoin(ids: {originalConnID: string; prevConnID: string}) {
    this.options.onQuality(BEST_SCORE);
    this.socket?.send('reconnect', {channelID: this.options.channelId, ...ids});
    this.unsent.splice(0).forEach((message) => this.tell(...message));
    // The last line may have died without a word, and what was sent on it with it.
    this.tellMicrophone();
  }

  /** Tells the server whether the microphone is open. Others see it beside the user's name. */
  private tellMicrophone() {
    this.socket?.send(this.isMicrophoneOpen ? 'unmute' : 'mute');
  }

  /**
   * Sends a message now, or when the socket is open again. A line that breaks can lose what was sent last: without it
   * there would never be sound, so until then everything is sent again on the next one.
   */
  private tell(...message: Message) {
    if (!this.socket?.send(...message) || !this.hasSound) {
      this.unsent.push(message);
    }
  }

  /** Called whenever the server has taken the user into the call. After a restart it does so again. */
  private async setUpPeer({client, stack, settings}: Server) {
    const isNewest = this.setups.begin();
    this.endPeer();
    const [config, version] = await settings;
    const iceServers = await getIceServers(client, config);
    if (this.isClosed || !isNewest()) {
      return;
    }
    this.startService();
    this.returns ??= appState.onChange((state) => state === 'active' && this.startService());

    const peer = new RTCPeer(stack, {
      iceServers,
      dcSignaling: Boolean(config.EnableDCSignaling),
      dcLocking: hasDCSignalingLockSupport(version),
    });
    this.peer = peer;
    this.voice.joinPeer(peer);
    if (!this.hasSound) {
      this.failWithoutSoundAfter(PEER_TIMEOUT);
    }
    this.monitor = new RTCMonitor(peer, MONITOR_INTERVAL, this.options.onQuality);
    this.stopReport = reportCandidatePairs(peer, ({state, local, remote}) => {
      const [from, to] = [local, remote].map((end) => ({type: end?.candidateType, protocol: end?.protocol}));
      const data = JSON.stringify({state, local: from, remote: to});
      this.socket?.send('metric', {metric_name: 'client_ice_candidate_pair', data});
    });

    peer.on('offer', (description) => this.sendDescription(description));
    peer.on('answer', (description) => this.sendDescription(description));
    peer.on('candidate', (candidate) => this.tell('ice', {data: JSON.stringify(candidate)}));
    peer.on('stream', (stream) => this.receive(stream));
    peer.on('connect', () => this.peerConnected());
    peer.on('close', (error) => {
      logDebug('calls: peer closed');
      if (error || !this.hasSound) {
        this.fail(cannotConnect('the server has closed the connection', error));
      } else {
        this.disconnect();
      }
    });
    peer.on('error', (error) => {
      logError('calls: peer error:', error);
      this.fail(cannotConnect('the peer has failed', error));
    });
  }

  /**
   * Starts the service that keeps the call alive in the background, also once more when the microphone opens, and
   * whenever the user returns. Android lets it use only what was permitted when it started, which behind another app
   * excludes the microphone.
   */
  private startService() {
    const text = (name: keyof typeof notice) => this.options.intl.formatMessage(notice[name]);
    const starting = callService.start({
      channelId: 'calls_channel',
      channelName: text('channelName'),
      channelDescription: text('channelDescription'),
      title: text('title'),
      text: text('text'),
    });
    startDetached(starting, 'The service of a call');
  }

  private sendDescription(description: RTCSessionDescription) {
    const bytes = new TextEncoder().encode(JSON.stringify(description));
    this.tell('sdp', {data: zlibSync(bytes)}, {isBinary: true});
  }

  private async signal(text: string) {
    await this.peer?.signal(text);
  }

  private receive(stream: CallStream) {
    this.remoteStreams.push(stream);
    if (stream.getTracks().some(({kind}) => kind === 'video')) {
      this.options.onScreenShare(callMedia.urlOf(stream));
    } else {
      callMedia.play(stream);
    }
  }

  private peerConnected() {
    this.monitor?.start();
    this.hasSound = true;
    this.unsent = [];
    this.soundTimer?.cancel();
    this.setConnected(this.socket?.sessionId ?? '');
  }

  private microphoneOpened() {
    if (this.peer) {
      this.startService();
    }
  }

  private endPeer() {
    this.monitor?.stop();
    this.stopReport?.();
    this.remoteStreams.splice(0).forEach((stream) => callMedia.release(stream));
    this.peer?.destroy();
    this.peer = undefined;
    this.voice.leavePeer();
  }
}

/** The reason is only for the log. The user sees a general text. */
function cannotConnect(reason: string, cause?: unknown): Error {
  return Object.assign(new Error(`calls: ${reason}`, {cause}), {intl: CANNOT_CONNECT});
}

async function getIceServers(client: Client, config: RawCallsConfig): Promise<IceServer[]> {
  const {ICEServersConfigs, ICEServers, NeedsTURNCredentials} = config;
  const plain = ICEServers?.length ? [{urls: ICEServers}] : [];
  const servers = ICEServersConfigs?.length ? ICEServersConfigs : plain;
  if (!NeedsTURNCredentials) {
    return servers;
  }
  try {
    return [...servers, ...(await client.genTURNCredentials())];
  } catch (error) {
    logWarning('calls: failed to fetch TURN credentials:', getFullErrorMessage(error));
    return servers;
  }
}
