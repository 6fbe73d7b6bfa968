import {Decoder, Encoder} from '@msgpack/msgpack';

import type {RtcConnection} from '@/platform/calls';
import {preciseNow, startBackgroundTimer} from '@/platform/time';
import type {CallsVersion} from '@/types/call';
import {startDetached} from '@/utils/detached';
import {logDebug, logError, logWarning} from '@/utils/log';
import {isMinimumServerVersion} from '@/utils/server_version';

import {DCMessageType, decodeDCMsg, encodeDCMsg} from './data_channel_messages';

const PING_INTERVAL_MS = 1000;
const LOCK_CHECK_INTERVAL_MS = 50;

/** A server that has sent nothing on the channel by then does not understand these messages. */
const SILENCE_LIMIT_MS = 1000;

/** Carries the small messages beside the sound: pings, measurements, descriptions, and the lock on new negotiations. */
export class DataChannel {
  /** The channel is only there once the first negotiation has ended. */
  isNegotiated = false;

  /** The round trip of the latest ping, in seconds. */
  roundTripTime = 0;

  private readonly channel: RTCDataChannel;
  private readonly encoder = new Encoder();
  private readonly decoder = new Decoder();
  private readonly pings = setInterval(() => this.ping(), PING_INTERVAL_MS);
  private lastPing?: number;
  private hasAnswered = false;
  private isLocking = false;
  private onLockAnswer?: (isGranted: boolean) => void;

  constructor(
    connection: RtcConnection,
    private readonly applyDescription: (text: string) => Promise<void>,
  ) {
    this.channel = connection.createDataChannel('calls-dc');
    this.channel.binaryType = 'arraybuffer';
    this.channel.onmessage = ({data}) => this.receive(data);
  }

  get isOpen(): boolean {
    return this.isNegotiated && this.channel.readyState === 'open';
  }

  sendDescription(description: RTCSessionDescription | null): void {
    this.send(DCMessageType.SDP, description);
  }

  /**
   * Takes the server's lock, so that our negotiations and its own do not collide. Also resolves when the server has
   * never answered on this channel. It has no lock then, and the user should still be heard.
   */
  async grabSignalingLock(timeoutMs: number): Promise<void> {
    const patience = preciseNow() + timeoutMs;
    while (this.isLocking) {
      await pauseUntil(patience);
    }
    this.isLocking = true;
    try {
      const start = preciseNow();
      const end = start + timeoutMs;
      while (!(this.isOpen && (await this.askForLock(this.hasAnswered ? end : start + SILENCE_LIMIT_MS)))) {
        if (!this.hasAnswered && preciseNow() - start >= SILENCE_LIMIT_MS) {
          logWarning('calls: going on without the signaling lock, the data channel is silent');
          return;
        }
        await pauseUntil(end);
      }
      logDebug('calls: signaling lock acquired');
    } finally {
      this.isLocking = false;
    }
  }

  unlockSignalingLock(): void {
    if (this.isOpen) {
      this.send(DCMessageType.Unlock);
    } else {
      logWarning('calls: the signaling lock cannot be released, the data channel is not open');
    }
  }

  /** The loss is a fraction, the jitter is in seconds. */
  handleMetrics(lossRate: number, jitter: number): void {
    try {
      this.send(DCMessageType.LossRate, lossRate);
      if (this.roundTripTime > 0) {
        this.send(DCMessageType.RoundTripTime, this.roundTripTime);
      }
      if (jitter > 0) {
        this.send(DCMessageType.Jitter, jitter);
      }
    } catch (error) {
      logError('failed to send metrics through dc', error);
    }
  }

  close(): void {
    clearInterval(this.pings);
    this.channel.onmessage = null;
    this.isNegotiated = false;
  }

  private ping() {
    if (this.channel.readyState === 'open') {
      this.lastPing = preciseNow();
      this.send(DCMessageType.Ping);
    }
  }

  private send(kind: DCMessageType, payload?: unknown) {
    this.channel.send(encodeDCMsg(this.encoder, kind, payload));
  }

  private receive(bytes: ArrayBuffer) {
    try {
      const {mt, payload} = decodeDCMsg(this.decoder, bytes);
      this.hasAnswered ||= mt in DCMessageType;
      this.handle(mt, payload);
    } catch (error) {
      logError('failed to decode dc message', error);
    }
  }

  private handle(kind: DCMessageType, payload: unknown) {
    switch (kind) {
      case DCMessageType.Pong:
        if (this.lastPing !== undefined) {
          this.roundTripTime = (preciseNow() - this.lastPing) / 1000;
        }
        break;
      case DCMessageType.SDP:
        startDetached(this.applyOrUnlock(String(payload)), 'A description from the data channel');
        break;
      case DCMessageType.Lock:
        this.receiveLockAnswer(payload === true);
        break;
      default:
        logWarning('calls: unexpected dc message type', kind);
    }
  }

  private async applyOrUnlock(description: string) {
    try {
      await this.applyDescription(description);
    } catch (error) {
      this.unlockSignalingLock();
      throw error;
    }
  }

  /** When no answer has come by `end`, that counts as a refusal. */
  private askForLock(end: number): Promise<boolean> {
    return new Promise((resolve) => {
      const timer = startBackgroundTimer(end - preciseNow(), () => this.onLockAnswer?.(false));
      this.onLockAnswer = (isGranted) => {
        timer.cancel();
        this.onLockAnswer = undefined;
        resolve(isGranted);
      };
      this.send(DCMessageType.Lock);
    });
  }

  private receiveLockAnswer(isGranted: boolean) {
    if (this.onLockAnswer) {
      this.onLockAnswer(isGranted);
    } else if (isGranted) {
      // The lock was granted too late, when nobody waits for it any more. It is released for others.
      this.unlockSignalingLock();
    }
  }
}

async function pauseUntil(end: number) {
  if (preciseNow() >= end) {
    throw new Error('timed out waiting for lock');
  }
  await new Promise<void>((resolve) => startBackgroundTimer(LOCK_CHECK_INTERVAL_MS, resolve));
}

/** Whether the calls plugin, and its media server where it has one, know the lock. */
export function hasDCSignalingLockSupport({version, rtcd_version}: CallsVersion): boolean {
  return isMinimumServerVersion(version, 1, 7) && (!rtcd_version || isMinimumServerVersion(rtcd_version, 1, 1));
}
