import {SECOND} from '@/constants/durations';
import {startBackgroundTimer} from '@/platform/time';
import type {Timer} from '@/platform/types';

const PING_PERIOD = 30 * SECOND;
const PROBE_TIME_LIMIT = 5 * SECOND;

/** Pings over an open connection. `onDead` is called when a ping is not answered in time. */
export class Heartbeat {
  private isPingOpen = false;
  private nextPing?: Timer;
  private probeTimeout?: Timer;

  constructor(
    private readonly sendPing: () => void,
    private readonly onDead: () => void,
  ) {}

  start(): void {
    this.ping();
    this.nextPing = startBackgroundTimer(PING_PERIOD, () => {
      // A ping that a probe has sent just now still has some seconds.
      if (this.isPingOpen && !this.probeTimeout) {
        this.onDead();
      } else {
        this.start();
      }
    });
  }

  /** Finds out within seconds whether the line is dead. The regular pings would take up to a minute. */
  probe(): void {
    if (this.probeTimeout) {
      return;
    }
    this.ping();
    this.probeTimeout = startBackgroundTimer(PROBE_TIME_LIMIT, () => {
      this.probeTimeout = undefined;
      if (this.isPingOpen) {
        this.onDead();
      }
    });
  }

  answered(): void {
    this.isPingOpen = false;
    this.endProbe();
  }

  stop(): void {
    this.nextPing?.cancel();
    this.endProbe();
  }

  private endProbe() {
    this.probeTimeout?.cancel();
    this.probeTimeout = undefined;
  }

  private ping() {
    this.isPingOpen = true;
    this.sendPing();
  }
}
