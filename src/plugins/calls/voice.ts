import {callMedia, type CallStream} from '@/platform/calls';
import {startDetached} from '@/utils/detached';
import {logError} from '@/utils/log';

import type {RTCPeer} from './peer';

type Listeners = {
  /** The microphone was opened, still muted. */
  onOpen: () => void;
  /** The voice is about to be added to what is sent. */
  onSpeak: () => void;
  onMicrophone: (isOpen: boolean) => void;
  onNoMicrophone: () => void;
  onUnmuteFailed: () => void;
};

/** The user's microphone during one call. It stays when a new peer takes the place of the last one. */
export class Voice {
  private microphone?: CallStream;
  private capture?: Promise<void>;
  private peer?: RTCPeer;
  /** Gives the present peer a voice, which stays when another microphone speaks with it. */
  private addition?: Promise<void>;
  private isClosed = false;

  constructor(
    /** Whether the user wants to speak. The microphone follows as soon as a peer is connected. */
    private isUnmuted: boolean,
    private readonly listeners: Listeners,
  ) {}

  open(): Promise<void> {
    this.capture ??= this.openMicrophone().catch((error: unknown) => {
      logError('calls: unable to get media device:', error);
      this.capture = undefined;
      this.isUnmuted = false;
      if (!this.isClosed) {
        this.listeners.onNoMicrophone();
      }
    });
    return this.capture;
  }

  close(): void {
    this.isClosed = true;
    if (this.microphone) {
      callMedia.release(this.microphone);
    }
  }

  joinPeer(peer: RTCPeer): void {
    this.peer = peer;
    peer.on('connect', () => {
      if (this.isUnmuted) {
        startDetached(this.speak(), 'Speaking in a call');
      }
    });
  }

  leavePeer(): void {
    this.peer = undefined;
    this.addition = undefined;
  }

  mute(): void {
    this.isUnmuted = false;
    const voice = this.microphone?.getTracks()[0];
    if (!voice) {
      return;
    }
    voice.enabled = false;
    if (this.peer) {
      startDetached(this.peer.replaceTrack(null), 'Taking the voice out of a call');
    }
    this.listeners.onMicrophone(false);
  }

  async unmute(): Promise<void> {
    this.isUnmuted = true;
    await this.open();
    await this.speak();
  }

  private async speak() {
    await this.capture;
    const {peer, microphone} = this;
    const voice = microphone?.getTracks()[0];
    if (!peer || !voice) {
      return;
    }
    this.listeners.onSpeak();
    try {
      this.addition ??= peer.addStream(microphone);
      await this.addition;
      await peer.replaceTrack(voice);
    } catch (error) {
      logError('calls: from RTCPeer, error on unmute:', error);
      // When the peer was replaced meanwhile, its error does not matter: the new one speaks as soon as it is connected.
      if (peer === this.peer) {
        this.addition = undefined;
        if (this.isUnmuted) {
          this.mute();
          this.listeners.onUnmuteFailed();
        }
      }
      return;
    }
    // Waiting for the server's lock can take seconds, and a host can mute meanwhile.
    if (this.isUnmuted && peer === this.peer) {
      voice.enabled = true;
      this.listeners.onMicrophone(true);
    }
  }

  private async openMicrophone() {
    const stream = await callMedia.captureMicrophone();
    if (this.isClosed) {
      callMedia.release(stream);
      return;
    }
    // Everybody starts muted.
    stream.getTracks().forEach((track) => {
      track.enabled = false;
      track.onended = () => this.loseMicrophone();
    });
    this.microphone = stream;
    this.listeners.onOpen();
  }

  /** The microphone was unplugged, or its permission was taken back. */
  private loseMicrophone() {
    if (this.isClosed || !this.microphone) {
      return;
    }
    this.mute();
    callMedia.release(this.microphone);
    this.microphone = undefined;
    this.capture = undefined;
    this.listeners.onNoMicrophone();
  }
}
