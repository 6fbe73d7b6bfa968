import {Decoder, Encoder} from '@msgpack/msgpack';
import {RTCPeerConnection, type RTCRtpTransceiver, RtpPacket, useOPUS as opus, useVP8 as vp8} from 'werift';

import {DCMessageType, decodeDCMsg, encodeDCMsg} from '@/plugins/calls/data_channel_messages';

/** A page that may not use the microphone hides its addresses behind names, which take long to look up or cannot be. */
const HIDDEN_ADDRESS = /^(a=)?candidate:.*\.local .*(\r\n)?/gm;

type Kind = 'audio' | 'video';

/** The server's end of one participant's media connection. Each voice of the others, and a screen, has a line on it. */
export class MediaPeer {
  private readonly pc = new RTCPeerConnection({
    codecs: {audio: [opus()], video: [vp8()]},
    iceServers: [],
  });
  private readonly lines = new Map<string, RTCRtpTransceiver>();
  private readonly heard = new Set<unknown>();
  private work: Promise<void> = Promise.resolve();
  private isNegotiationDue = false;
  /** The client changes its own tracks, and the server must not make an offer meanwhile. */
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
        track.onReceiveRtp.subscribe((packet) => this.onVoice(packet));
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
      // Else both have made an offer. The client takes its own back, answers ours, and then asks again.
      await this.negotiateIfDue();
    });
  }

  /** Packets for a line that is new are lost until the client knows of it. */
  send(line: string, kind: Kind, packet: RtpPacket): void {
    const transceiver = this.lines.get(line) ?? this.addLine(line, kind);
    const copy = RtpPacket.deSerialize(packet.serialize());
    // They are numbered as the sender's own connection agreed.
    copy.header.extensions = [];
    copy.header.extension = false;
    transceiver.sender.sendRtp(copy).catch(() => undefined);
  }

  close(): void {
    this.then(() => this.pc.close());
  }

  private addLine(line: string, kind: Kind) {
    // In both directions: a client that begins to speak does so on the first line of the kind that it has not used.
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

  /** One description after the other, in the order in which they came. */
  private then(step: () => Promise<void>) {
    this.work = this.work.then(step).catch((error: unknown) => {
      if (this.pc.connectionState !== 'closed') {
        console.error('The practice server failed at the sound of a call:', error);
      }
    });
  }
}

/** The client finds its way to the server without them. */
function readable({type, sdp}: RTCSessionDescriptionInit) {
  return {type, sdp: sdp?.replace(HIDDEN_ADDRESS, '')} as const;
}
