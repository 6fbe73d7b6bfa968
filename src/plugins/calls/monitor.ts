import {logDebug, logError} from '@/utils/log';
import {isPresent} from '@/utils/type_tests';

import type {RTCPeer} from './peer';
import {parseSSRCStats, type SSRCStats} from './statistics';

type Streams = ReadonlyMap<number, SSRCStats>;

/** The jitter in seconds, the loss as a fraction. */
type Quality = {jitter?: number; lossRate?: number};

/** Measures at each interval how well both sides hear each other, and reports that to the server and `onScore`. */
export class RTCMonitor {
  private timer?: ReturnType<typeof setInterval>;
  private last: Streams = new Map();

  constructor(
    private readonly peer: Pick<RTCPeer, 'getStats' | 'dataChannel'>,
    private readonly intervalMs: number,
    private readonly onScore: (score: number) => void,
  ) {}

  start(): void {
    this.timer ??= setInterval(() => {
      this.measure().catch((error: unknown) => logError('RTCMonitor:', error));
    }, this.intervalMs);
  }

  stop(): void {
    clearInterval(this.timer);
    this.timer = undefined;
    this.clearCache();
  }

  /** Forgets the last measurement, so that the next one only sets a new start. */
  clearCache(): void {
    this.last = new Map();
  }

  private async measure() {
    const report = await this.peer.getStats();
    if (!this.timer) {
      return;
    }
    const now = new Map([...parseSSRCStats(report)].filter(([, stream]) => isAudio(stream)));
    const quality = judgeStreams(this.last, now);
    this.last = now;
    if (!quality) {
      return;
    }
    const {dataChannel} = this.peer;
    const score = calculateMOS((dataChannel.roundTripTime / 2) * 1000, quality.jitter * 1000, quality.lossRate);
    logDebug('RTCMonitor: MOS -->', score);
    this.onScore(score);
    dataChannel.handleMetrics(quality.lossRate, quality.jitter);
  }
}

const isAudio = ({local, remote}: SSRCStats) =>
  [local.in, local.out, remote.in, remote.out].some((entry) => entry?.kind === 'audio');

/** The worse of both directions since the last measurement. Undefined while neither carried any sound. */
export function judgeStreams(last: Streams, now: Streams): {jitter: number; lossRate: number} | undefined {
  const directions = [judgeReceived(last, now), judgeSent(last, now)];
  const jitters = directions.map(({jitter}) => jitter).filter(isPresent);
  const lossRates = directions.map(({lossRate}) => lossRate).filter(isPresent);
  return jitters.length > 0 && lossRates.length > 0
    ? {jitter: Math.max(...jitters), lossRate: Math.max(...lossRates)}
    : undefined;
}

function judgeReceived(last: Streams, now: Streams): Quality {
  let [streams, jitter, lost, received] = [0, 0, 0, 0];
  now.forEach(({local, remote}, ssrc) => {
    const before = last.get(ssrc);
    if (!local.in || !remote.out || !before?.local.in || !before.remote.out) {
      return;
    }
    const receivedNow = local.in.packetsReceived - before.local.in.packetsReceived;
    if (local.in.timestamp <= before.local.in.timestamp || receivedNow === 0) {
      return;
    }
    const gapBefore = before.remote.out.packetsSent - before.local.in.packetsReceived;
    const gap = remote.out.packetsSent - local.in.packetsReceived;
    streams += 1;
    jitter += local.in.jitter ?? 0;
    received += receivedNow;
    lost += gapBefore >= 0 ? Math.max(0, gap - gapBefore) : 0;
  });
  return {jitter: streams > 0 ? jitter / streams : undefined, lossRate: received > 0 ? lost / received : undefined};
}

function judgeSent(last: Streams, now: Streams): Quality {
  let [streams, jitter, lossRate] = [0, 0, 0];
  now.forEach(({local, remote}, ssrc) => {
    const before = last.get(ssrc);
    if (
      remote.in &&
      local.out &&
      before?.remote.in &&
      remote.in.timestamp > before.remote.in.timestamp &&
      local.out.packetsSent !== before.local.out?.packetsSent
    ) {
      streams += 1;
      jitter += remote.in.jitter;
      lossRate += remote.in.fractionLost;
    }
  });
  return streams > 0 ? {jitter: jitter / streams, lossRate: lossRate / streams} : {};
}

/** The mean opinion score, from 1 to 4.5. Latency and jitter are in milliseconds, the loss is a fraction. */
export function calculateMOS(latency: number, jitter: number, lossRate: number): number {
  const delay = latency + 2 * jitter + 10;
  const rating = 93.2 - (delay < 160 ? delay / 40 : (delay - 120) / 10) - 250 * lossRate;
  if (rating < 0) {
    return 1;
  }
  return rating > 100 ? 4.5 : 1 + 0.035 * rating + 0.000007 * rating * (rating - 60) * (100 - rating);
}
