import {collectNetworkRequestData, NetworkRequestMetrics} from './request_group_report';
import {RequestGroups} from './request_groups';
import {RequestMetricsManager} from './request_metrics';

type Request = [path: string, startTime: number, endTime: number, latency: number];

let samples: Map<NetworkRequestMetrics, number[]>;

beforeEach(() => {
  jest.useFakeTimers();
  samples = new Map();
  collectNetworkRequestData.fill((metric, value) => samples.set(metric, [...(samples.get(metric) ?? []), value]));
});
afterEach(() => jest.useRealTimers());

test.each<{name: string; requests: Request[]; sent: Partial<Record<keyof typeof NetworkRequestMetrics, number[]>>}>([
  {
    name: 'requests side by side',
    requests: [
      ['/a', 0, 90, 10],
      ['/b', 10, 50, 20],
      ['/c', 50, 99, 30],
    ],
    sent: {
      TotalParallelRequests: [3],
      TotalSequentialRequests: [1],
      EffectiveLatency: [30],
      Latency: [20],
      ElapsedTime: [0.13],
      AverageSpeed: [0.24],
    },
  },
  {
    name: 'a wait that lasts into the next requests',
    requests: [
      ['/a', 0, 20, 10],
      ['/b', 5, 99, 80],
      ['/c', 30, 60, 30],
    ],
    sent: {TotalParallelRequests: [2, 1], EffectiveLatency: [45]},
  },
  {
    name: 'one path twice',
    requests: [
      ['/a', 0, 20, 10],
      ['/a', 30, 99, 60],
    ],
    sent: {TotalRequests: [1], TotalSize: [4000], TotalCompressedSize: [2000], Latency: [10]},
  },
  {name: 'failures only', requests: [], sent: {TotalRequests: [0], Latency: [0], AverageSpeed: [0]}},
])('a group of $name is reported once, when it has come to rest', ({requests, sent}) => {
  const groups = new RequestGroups('https://chat.test');
  groups.of('Login').incrementRequestCount();
  groups.of('Login').decrementRequestCount();
  groups.of('Login').incrementRequestCount();
  jest.advanceTimersByTime(110);
  for (const [path, startTime, endTime, latency] of requests) {
    groups.of('Login').trackRequest(path, {startTime, endTime, latency, size: 2000, compressedSize: 1000});
  }
  expect(samples.size).toBe(0);

  groups.of('Login').decrementRequestCount();
  jest.runAllTimers();
  expect(
    Object.fromEntries(Object.entries(NetworkRequestMetrics).map(([key, name]) => [key, samples.get(name)])),
  ).toMatchObject(sent);
});

test('a connection is slow from the third slow request in a row until a quick answer', () => {
  const states: string[] = [];
  RequestMetricsManager.observePerformanceState('a').subscribe((state) => states.push(state));
  const request = (
    ms: number,
    end: 'completeRequestTracking' | 'cancelRequestTracking' = 'completeRequestTracking',
  ) => {
    const tracking = RequestMetricsManager.startRequestTracking();
    jest.advanceTimersByTime(ms);
    RequestMetricsManager[end]('a', tracking);
    return states.at(-1);
  };
  expect([6000, 6000, 100, 6000, 6000].map((ms) => request(ms))).not.toContain('slow');
  expect(request(60_000, 'cancelRequestTracking')).toBe('slow');
  expect(request(100, 'cancelRequestTracking')).toBe('slow');
  expect(request(100)).toBe('normal');
});
