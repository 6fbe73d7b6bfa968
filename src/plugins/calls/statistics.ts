/** The fields of a WebRTC statistics report that calls read. Their meaning is in the standard. */
type Entry = {id: string; type: string; kind?: string; ssrc?: number; timestamp: number};

type ReceivedStats = Entry & {packetsReceived: number; jitter?: number};
type SentStats = Entry & {packetsSent: number};
/** How well the server received what this device sent. */
type RemoteReceivedStats = Entry & {jitter: number; fractionLost: number};

export type SSRCStats = {
  local: {in?: ReceivedStats; out?: SentStats};
  remote: {in?: RemoteReceivedStats; out?: SentStats};
};

type CandidateStats = Entry & {candidateType: string; protocol: string};
type PairEntry = Entry & {
  state: string;
  nominated?: boolean;
  priority?: number;
  localCandidateId?: string;
  remoteCandidateId?: string;
};
export type CandidatePairStats = PairEntry & {local?: CandidateStats; remote?: CandidateStats};

/** In a browser the report is not a real `Map`. */
type StatsReport = Pick<RTCStatsReport, 'forEach'>;

/** The RTP streams of a report, by their SSRC. */
export function parseSSRCStats(report: StatsReport): Map<number, SSRCStats> {
  const streams = new Map<number, SSRCStats>();
  report.forEach((entry: Entry) => {
    if (!entry.ssrc) {
      return;
    }
    const stream = streams.get(entry.ssrc) ?? {local: {}, remote: {}};
    streams.set(entry.ssrc, stream);
    switch (entry.type) {
      case 'inbound-rtp':
        stream.local.in = entry as ReceivedStats;
        break;
      case 'outbound-rtp':
        stream.local.out = entry as SentStats;
        break;
      case 'remote-inbound-rtp':
        stream.remote.in = entry as RemoteReceivedStats;
        break;
      case 'remote-outbound-rtp':
        stream.remote.out = entry as SentStats;
        break;
    }
  });
  return streams;
}

/** The candidate pairs that were tried, with the one in use first. */
export function parseICEStats(report: StatsReport): CandidatePairStats[] {
  const entries = new Map<string | undefined, Entry>();
  report.forEach((entry: Entry) => entries.set(entry.id, entry));
  return [...entries.values()]
    .filter((entry): entry is PairEntry => entry.type === 'candidate-pair')
    .map((pair) => ({
      ...pair,
      local: entries.get(pair.localCandidateId) as CandidateStats | undefined,
      remote: entries.get(pair.remoteCandidateId) as CandidateStats | undefined,
    }))
    .sort(
      (a, b) => Number(b.nominated ?? false) - Number(a.nominated ?? false) || (b.priority ?? 0) - (a.priority ?? 0),
    );
}
