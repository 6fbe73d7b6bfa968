import {Decoder, Encoder} from '@msgpack/msgpack';
import {RTCPeerConnection, type RTCRtpTransceiver, RtpPacket, useOPUS as opus, useVP8 as vp8} from 'werift';

import {DCMessageType, decodeDCMsg, encodeDCMsg} from '@/plugins/calls/data_channel_messages';

/** A page that may not use the microphone hides its addresses behind names. Looking these up is slow or impossible. */
const HIDDEN_ADDRESS = /^(a=)?candidate:.*\.local .*(\r\n)?/gm;

type Kind = 'audio' | 'video';

/**
 * The server's end of one participant's media connection. It has a line for each other voice and for a shared screen.
 */
export class MediaPeer {
  private readonly pc = new RTCPeerConnection({
    codecs: {audio: [opus()], video: [vp8()]},
    iceServers: [],
  });
  private readonly lines = new Map<string, RTCRtpTransceiver>();
  private readonly heard = new Set<unknown>();
  private voice?: unknown;
  private work: Promise<void> = Promise.resolve();
  private isNegotiationDue = false;
  /** Set while the client changes its own tracks: the server must not make an offer meanwhile. */
  private isLocked = false;

  constructor(
    private readonly signal: (text: string) => void,
    private readonly onVoice: (packet: RtpPacket) => void,
  ) {
    this.pc.onIceCandidate.subscribe((candidate) => {
      if (candidate) {
        signal(JSON.stringify({type: 'candidate', candidate: candidate.toJSON()}));
      }
    });
    this.pc.onTrack.subscribe((track) => {
      if (!this.heard.has(track)) {
        this.heard.add(track);
        track.onReceiveRtp.subscribe((packet) => {
          // A participant has one voice. What comes on another track is not passed on.
          this.voice ??= track;
          if (this.voice === track) {
            this.onVoice(packet);
          }
        });
      }
    });
    this.pc.onDataChannel.subscribe((channel) => {
      const encoder = new Encoder();
      const decoder = new Decoder();
      channel.onMessage.subscribe((bytes) => {
        const answer = this.answer(decodeDCMsg(decoder, Buffer.from(bytes)).mt);
        if (answer) {
          channel.send(Buffer.from(encodeDCMsg(encoder, ...answer)));
        }
      });
    });
  }

  /** Takes a description or a candidate of the client, as JSON text. */
  receive(text: string): void {
    this.then(async () => {
      const message = JSON.parse(text);
      if (message.candidate) {
        if (message.candidate.replace(HIDDEN_ADDRESS, '')) {
          await this.pc.addIceCandidate(message);
        }
      } else if (message.type === 'answer') {
        await this.pc.setRemoteDescription(readable(message));
      } else if (this.pc.signalingState === 'stable') {
        await this.pc.setRemoteDescription(readable(message));
        await this.pc.setLocalDescription();
        this.sendDescription();
      }
      // An offer that crosses one of ours stays unanswered. The client withdraws it, answers ours, and offers again.
      await this.negotiateIfDue();
    });
  }

  /** Packets on a new line are lost until the client knows of the line. */
  send(line: string, kind: Kind, packet: RtpPacket): void {
    const transceiver = this.lines.get(line) ?? this.addLine(line, kind);
    const copy = RtpPacket.deSerialize(packet.serialize());
    // Extensions are numbered as agreed on the sender's connection, and mean something else on this one.
    copy.header.extensions = [];
    copy.header.extension = false;
    transceiver.sender.sendRtp(copy).catch(() => undefined);
  }

  close(): void {
    this.then(() => this.pc.close());
  }

  private addLine(line: string, kind: Kind) {
    // The line goes both ways because a client that begins to speak uses the first free line of the kind.
    const transceiver = this.pc.addTransceiver(kind, {direction: 'sendrecv'});
    this.lines.set(line, transceiver);
    this.isNegotiationDue = true;
    this.then(() => this.negotiateIfDue());
    return transceiver;
  }

  private async negotiateIfDue() {
    const canOffer = this.pc.remoteDescription && this.pc.signalingState === 'stable' && !this.isLocked;
    if (this.isNegotiationDue && canOffer) {
      this.isNegotiationDue = false;
      await this.pc.setLocalDescription();
      this.sendDescription();
    }
  }

  private sendDescription() {
    this.signal(JSON.stringify(this.pc.localDescription));
  }

  private answer(kind: DCMessageType): [DCMessageType, unknown?] | undefined {
    switch (kind) {
      case DCMessageType.Ping:
        return [DCMessageType.Pong];
      case DCMessageType.Lock: {
        const isGranted = !this.isLocked && this.pc.signalingState === 'stable';
        this.isLocked ||= isGranted;
        return [DCMessageType.Lock, isGranted];
      }
      case DCMessageType.Unlock:
        this.isLocked = false;
        this.then(() => this.negotiateIfDue());
        return undefined;
      default:
        return undefined;
    }
  }

  /** Runs the steps one after the other, in the order in which they came. */
  private then(step: () => Promise<void>) {
    this.work = this.work.then(step).catch((error: unknown) => {
      if (this.pc.connectionState !== 'closed') {
        console.error('The practice server failed at the sound of a call:', error);
      }
    });
  }
}

/** Removes the hidden addresses. The client reaches the server without them. */
function readable({type, sdp}: RTCSessionDescriptionInit) {
  return {type, sdp: sdp?.replace(HIDDEN_ADDRESS, '')} as const;
}
