import {SECOND} from '@/constants/durations';
import type {RequestMetrics} from '@/platform/http';
import {getFormattedFileSize} from '@/utils/file/size';
import {sum} from '@/utils/lists';
import {logDebug, logInfo} from '@/utils/log';
import {declareSlot} from '@/utils/slot';
import {cleanUrlForLogging} from '@/utils/url/logging';

import type {RequestGroup} from './request_groups';
import type {RequestGroupLabel} from './rest/request_options';

export enum NetworkRequestMetrics {
  AverageSpeed = 'mobile_network_requests_average_speed',
  EffectiveLatency = 'mobile_network_requests_effective_latency',
  ElapsedTime = 'mobile_network_requests_elapsed_time',
  Latency = 'mobile_network_requests_latency',
  TotalCompressedSize = 'mobile_network_requests_total_compressed_size',
  TotalParallelRequests = 'mobile_network_requests_total_parallel_requests',
  TotalRequests = 'mobile_network_requests_total_requests',
  TotalSequentialRequests = 'mobile_network_requests_total_sequential_requests',
  TotalSize = 'mobile_network_requests_total_size',
}

export type MetricSource = {serverUrl: string; groupLabel: RequestGroupLabel};

/** Requests that were all running at the same moment. `endTime` is when the first of them ended. */
type ParallelGroup = {endTime: number; requests: RequestMetrics[]};

type Summary = ReturnType<typeof summarize>;

export const collectNetworkRequestData = declareSlot<[NetworkRequestMetrics, number, MetricSource], void>(
  'collectNetworkRequestData',
  () => {},
);

/** Writes what a finished group of requests has cost to the log and to the server's performance reports. */
export function reportRequestGroup(group: RequestGroup, source: MetricSource): void {
  const summary = summarize(group);
  logDebug(`Group "${source.groupLabel}" completed.`);
  logSummary(group, summary, source);
  logDuplicates(group, source.serverUrl);

  const send = (metric: NetworkRequestMetrics, value: number) => collectNetworkRequestData(metric, value, source);
  send(NetworkRequestMetrics.AverageSpeed, summary.averageSpeedMbps);
  send(NetworkRequestMetrics.EffectiveLatency, summary.effectiveLatency);
  send(NetworkRequestMetrics.ElapsedTime, summary.elapsed / SECOND);
  send(NetworkRequestMetrics.Latency, summary.latency);
  send(NetworkRequestMetrics.TotalCompressedSize, group.totalCompressedSize);
  send(NetworkRequestMetrics.TotalRequests, group.urls.size);
  send(NetworkRequestMetrics.TotalSequentialRequests, summary.parallelCounts.length);
  send(NetworkRequestMetrics.TotalSize, group.totalSize);
  summary.parallelCounts.forEach((count) => send(NetworkRequestMetrics.TotalParallelRequests, count));
}

export function averageLatency(requests: RequestMetrics[]): number {
  return requests.length > 0 ? sum(requests.map(({latency}) => latency)) / requests.length : 0;
}

function summarize({firstAnswers, startTime}: RequestGroup) {
  const elapsed = Date.now() - startTime;
  const parallelGroups = categorizeRequests(firstAnswers);
  const effectiveLatency = sum(parallelGroups.map((group) => latencyOf(group, group === parallelGroups.at(-1))));
  const transferSeconds = (elapsed - effectiveLatency) / SECOND;
  const megabits = (sum(firstAnswers.map(({compressedSize}) => compressedSize)) * 8) / 1_000_000;
  return {
    elapsed,
    effectiveLatency,
    latency: averageLatency(firstAnswers),
    averageSpeedMbps: transferSeconds > 0 ? megabits / transferSeconds : 0,
    parallelCounts: parallelGroups.map(({requests}) => requests.length),
  };
}

function categorizeRequests(requests: RequestMetrics[]): ParallelGroup[] {
  const groups: ParallelGroup[] = [];
  for (const request of [...requests].sort((a, b) => a.startTime - b.startTime)) {
    const running = groups.find(({endTime}) => endTime >= request.startTime);
    if (running) {
      running.requests.push(request);
      running.endTime = Math.min(running.endTime, request.endTime);
    } else {
      groups.push({endTime: request.endTime, requests: [request]});
    }
  }
  return groups;
}

/** If another group follows, waiting after the end of this one counts for that group. */
function latencyOf({requests, endTime}: ParallelGroup, isLast: boolean): number {
  return Math.max(
    ...requests.map(({latency, startTime}) => (isLast ? latency : Math.min(latency, endTime - startTime))),
  );
}

function logSummary(group: RequestGroup, summary: Summary, {serverUrl, groupLabel}: MetricSource) {
  const maxConcurrency = Math.max(0, ...summary.parallelCounts.filter((count) => count > 1));
  const lines = [
    `Telemetry Event on android for Server ${serverUrl}`,
    `Group: "${groupLabel}"`,
    `Total Requests: ${group.urls.size} URLs`,
    `Max Concurrency: ${maxConcurrency}`,
    `Parallel Groups: ${summary.parallelCounts.length}`,
    `Requests in Each Group: ${summary.parallelCounts.join(', ')}`,
    `Total Compressed Size: ${getFormattedFileSize(group.totalCompressedSize)}`,
    `Total Size: ${getFormattedFileSize(group.totalSize)}`,
    `Elapsed Time: ${summary.elapsed / SECOND} seconds (${summary.elapsed} ms)`,
    `Average Request Latency: ${summary.latency} ms`,
    `Effective Latency: ${summary.effectiveLatency} ms`,
    `Average Speed: ${summary.averageSpeedMbps.toFixed(4)} Mbps`,
  ];
  logInfo(lines.map((line) => `${line}\n${' '.repeat(12)}`).join(''));
}

function logDuplicates({urls}: RequestGroup, serverUrl: string) {
  const lines = [...urls]
    .filter(([, {count}]) => count > 1)
    .map(([url, entry], index) => `${index + 1} - ${cleanUrlForLogging(serverUrl, url)} ${JSON.stringify(entry)}`);
  if (lines.length > 0) {
    logDebug(['Duplicate URLs:', ...lines].join('\n'));
  }
}
