import {calculateMOS, judgeStreams} from './monitor';
import {parseICEStats, parseSSRCStats} from './statistics';

const report = (...entries: object[]) => entries as unknown as Parameters<typeof parseSSRCStats>[0];

/** The statistics of one received and one sent voice after so many seconds. */
const sample = (seconds: number, {received, sentToUs, sent, ...server}: Record<string, number>) =>
  parseSSRCStats(
    report(
      {type: 'inbound-rtp', ssrc: 1, timestamp: seconds, packetsReceived: received, jitter: 0.01},
      {type: 'remote-outbound-rtp', ssrc: 1, timestamp: seconds, packetsSent: sentToUs},
      {type: 'outbound-rtp', ssrc: 2, timestamp: seconds, packetsSent: sent},
      {type: 'remote-inbound-rtp', ssrc: 2, timestamp: seconds, jitter: 0.02, fractionLost: 0, ...server},
      {type: 'codec', timestamp: seconds},
    ),
  );

const first = sample(1, {received: 100, sentToUs: 100, sent: 50});

test.each([
  ['both ways are clear', {received: 200, sentToUs: 200, sent: 100}, {jitter: 0.02, lossRate: 0}],
  ['we miss some', {received: 180, sentToUs: 200, sent: 100}, {jitter: 0.02, lossRate: 0.25}],
  [
    'the server misses some',
    {received: 200, sentToUs: 200, sent: 100, fractionLost: 0.1},
    {jitter: 0.02, lossRate: 0.1},
  ],
  ['we are muted', {received: 200, sentToUs: 200, sent: 50}, {jitter: 0.01, lossRate: 0}],
  ['nobody speaks', {received: 100, sentToUs: 100, sent: 50}, undefined],
])('the worse direction counts when %s', (_, now, expected) => {
  expect(judgeStreams(first, sample(2, now))).toEqual(expected);
  expect(judgeStreams(new Map(), sample(2, now))).toBeUndefined();
});

test.each([
  [0, 0, 0, 4.4],
  [0, 0, 0.1, 3.499],
  [150, 30, 0.05, 3.63],
  [0, 0, 0.4, 1],
])('latency %s ms, jitter %s ms and loss %s sound like %s', (latency, jitter, lossRate, score) => {
  expect(calculateMOS(latency, jitter, lossRate)).toBeCloseTo(score, 2);
});

test('the pair of candidates in use comes first, with both its ends', () => {
  const pairs = parseICEStats(
    report(
      {id: 'a', type: 'candidate-pair', priority: 100},
      {id: 'b', type: 'candidate-pair', priority: 1, nominated: true, localCandidateId: 'l', remoteCandidateId: 'gone'},
      {id: 'c', type: 'candidate-pair'},
      {id: 'l', type: 'local-candidate', candidateType: 'host'},
    ),
  );
  expect(pairs.map(({id}) => id)).toEqual(['b', 'a', 'c']);
  expect(pairs[0]).toMatchObject({local: {candidateType: 'host'}, remote: undefined});
});
