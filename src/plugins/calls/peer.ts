import type {CallStream, CallTrack, RtcConnection, RtcStack} from '@/platform/calls';
import {Emitter} from '@/platform/events';
import {startBackgroundTimer} from '@/platform/time';
import {startDetached} from '@/utils/detached';
import {logDebug, logError} from '@/utils/log';

import {DataChannel} from './data_channel';

const CONNECTION_TIMEOUT_MS = 15_000;
const LOCK_TIMEOUT_MS = 5000;

type PeerConfig = {
  iceServers: RTCIceServer[];
  /** Whether descriptions travel over the data channel as soon as that is open. */
  dcSignaling: boolean;
  /** Whether the server expects its lock to be taken before a track is added. */
  dcLocking: boolean;
};

type PeerEvents = {
  offer: [RTCSessionDescription];
  answer: [RTCSessionDescription];
  candidate: [RTCIceCandidate];
  connect: [];
  /** The connection has ended, by a failure or because the server closed it. */
  close: [error?: Error];
  error: [unknown];
  /** Emitted with a new stream for each remote track. */
  stream: [CallStream];
};

type Signal = RTCSessionDescriptionInit | {type: 'candidate'; candidate: RTCIceCandidateInit};

/** Our end of a call's media connection. The other end is the calls server, whose offer counts if both make one. */
export class RTCPeer extends Emitter<PeerEvents> {
  readonly dataChannel: DataChannel;
  private readonly pc: RtcConnection;
  /** Carries the voice. A new microphone takes the last one's place here: the server may pass on no second voice. */
  private sender?: RTCRtpSender;
  private readonly timeout = startBackgroundTimer(CONNECTION_TIMEOUT_MS, () =>
    this.emit('error', new Error('timed out waiting for rtc connection')),
  );
  /** Candidates that came before the description that they belong to. */
  private candidates: RTCIceCandidateInit[] = [];
  private isConnected = false;
  private isDestroyed = false;

  constructor(
    private readonly stack: RtcStack,
    private readonly config: PeerConfig,
  ) {
    super();
    this.pc = stack.newConnection({iceServers: config.iceServers});
    this.pc.onnegotiationneeded = () => startDetached(this.makeOffer(), 'An offer for a call');
    this.pc.onicecandidate = ({candidate}) => candidate && this.emit('candidate', candidate);
    this.pc.onconnectionstatechange = () => this.onConnectionState();
    this.pc.ontrack = ({track}) => this.onTrack(track);
    // Creating the data channel starts the first negotiation.
    this.dataChannel = new DataChannel(this.pc, (text) => this.signal(text));
  }

  /** Takes a description or a candidate of the server, as JSON text. */
  async signal(text: string): Promise<void> {
    this.demandLife();
    const signal: Signal = JSON.parse(text);
    switch (signal.type) {
      case 'candidate':
        this.addCandidate(signal.candidate);
        break;
      case 'offer':
        await this.takeDescription(signal);
        await this.pc.setLocalDescription();
        this.sendDescription('answer');
        break;
      case 'answer':
        await this.takeDescription(signal);
        this.endNegotiation();
        break;
      default:
        throw new Error('invalid signaling data received');
    }
  }

  /** Starts a negotiation, after which the others hear the microphone. Once is enough, also for a later microphone. */
  async addStream(stream: CallStream): Promise<void> {
    for (const track of stream.getTracks()) {
      await this.addTrack(track, stream);
    }
  }

  /** Sends the voice of this microphone, or none. Needs no negotiation. */
  async replaceTrack(track: CallTrack | null): Promise<void> {
    this.demandLife();
    await this.sender?.replaceTrack(track);
  }

  async getStats(): Promise<RTCStatsReport> {
    this.demandLife();
    return this.pc.getStats();
  }

  /** Emits no events afterwards. */
  destroy(): void {
    this.isDestroyed = true;
    this.removeAllListeners();
    this.timeout.cancel();
    this.dataChannel.close();
    this.pc.onnegotiationneeded = null;
    this.pc.onicecandidate = null;
    this.pc.onconnectionstatechange = null;
    this.pc.ontrack = null;
    this.pc.close();
  }

  private async makeOffer() {
    try {
      await this.pc.setLocalDescription();
      this.sendDescription('offer');
    } catch (error) {
      this.emit('error', error);
    }
  }

  private sendDescription(kind: 'offer' | 'answer') {
    const {localDescription} = this.pc;
    if (this.isDestroyed || !localDescription) {
      return;
    }
    logDebug('calls: generated local', localDescription.type);
    if (this.config.dcSignaling && this.dataChannel.isOpen) {
      this.dataChannel.sendDescription(localDescription);
    } else {
      this.emit(kind, localDescription);
    }
  }

  private async takeDescription(description: RTCSessionDescriptionInit) {
    await this.pc.setRemoteDescription(description);
    this.candidates.splice(0).forEach((candidate) => this.addCandidate(candidate));
  }

  private addCandidate(candidate: RTCIceCandidateInit) {
    if (this.pc.remoteDescription?.type) {
      this.pc.addIceCandidate(candidate).catch((error: unknown) => logError('calls: failed to add candidate', error));
    } else {
      this.candidates.push(candidate);
    }
  }

  private endNegotiation() {
    if (this.dataChannel.isNegotiated) {
      this.dataChannel.unlockSignalingLock();
    }
    this.dataChannel.isNegotiated = true;
  }

  private async addTrack(track: CallTrack, stream: CallStream) {
    this.demandLife();
    if (this.config.dcLocking) {
      await this.dataChannel.grabSignalingLock(LOCK_TIMEOUT_MS);
    }
    try {
      this.demandLife();
      this.sender = this.pc.addTrack(track, stream);
    } catch (error) {
      // The lock is released by the server's answer, and here none will follow.
      if (this.config.dcLocking) {
        this.dataChannel.unlockSignalingLock();
      }
      throw error;
    }
  }

  private onConnectionState() {
    const {connectionState} = this.pc;
    logDebug('calls: connection state', connectionState);
    if (connectionState === 'connected' && !this.isConnected) {
      this.isConnected = true;
      this.timeout.cancel();
      this.emit('connect');
    } else if (connectionState === 'closed') {
      this.emit('close');
    } else if (connectionState === 'failed') {
      this.emit('close', new Error('rtc connection failed'));
    }
  }

  private onTrack(track: CallTrack) {
    const transceiver = this.pc.getTransceivers().find(({receiver}) => receiver.track === track);
    if (track.kind === 'video' && transceiver) {
      // The server sends each later shared screen on the same transceiver.
      transceiver.direction = 'sendrecv';
    }
    this.emit('stream', this.stack.newStream([track]));
  }

  private demandLife() {
    if (this.isDestroyed) {
      throw new Error('peer has been destroyed');
    }
  }
}

export function canReceiveVideo(stack: RtcStack, mimeType: string): boolean {
  return Boolean(stack.receiverCodecs('video')?.some((codec) => codec.mimeType === mimeType));
}
