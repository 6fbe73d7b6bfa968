import {SECOND} from '@/constants/durations';

const PING_PERIOD = 30 * SECOND;
const PROBE_TIME_LIMIT = 5 * SECOND;

/** Pings over an open connection. `onDead` is called when a ping is not answered in time. */
export class Heartbeat {
  private isPingOpen = false;
  private interval?: ReturnType<typeof setInterval>;
  private probeTimeout?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly sendPing: () => void,
    private readonly onDead: () => void,
  ) {}

  start(): void {
    this.ping();
    // A ping that a probe has sent just now still has some seconds.
    const isOverdue = () => this.isPingOpen && !this.probeTimeout;
    this.interval = setInterval(() => (isOverdue() ? this.onDead() : this.ping()), PING_PERIOD);
  }

  /** Finds out within seconds whether the line is dead. The regular pings would take up to a minute. */
  probe(): void {
    if (this.probeTimeout) {
      return;
    }
    this.ping();
    this.probeTimeout = setTimeout(() => {
      this.probeTimeout = undefined;
      if (this.isPingOpen) {
        this.onDead();
      }
    }, PROBE_TIME_LIMIT);
  }

  answered(): void {
    this.isPingOpen = false;
    this.endProbe();
  }

  stop(): void {
    clearInterval(this.interval);
    this.endProbe();
  }

  private endProbe() {
    clearTimeout(this.probeTimeout);
    this.probeTimeout = undefined;
  }

  private ping() {
    this.isPingOpen = true;
    this.sendPing();
  }
}
