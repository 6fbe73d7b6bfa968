import type {RequestMetrics} from '@/platform/http';

import {averageLatency, reportRequestGroup} from './request_group_report';
import type {RequestGroupLabel} from './rest/request_options';

/** The open request groups of one server. */
export class RequestGroups {
  private readonly groups = new Map<RequestGroupLabel, RequestGroup>();

  constructor(private readonly serverUrl: string) {}

  of(groupLabel: RequestGroupLabel): RequestGroup {
    const group = this.groups.get(groupLabel) ?? new RequestGroup(() => this.close(groupLabel, group));
    this.groups.set(groupLabel, group);
    return group;
  }

  private close(groupLabel: RequestGroupLabel, group: RequestGroup) {
    this.groups.delete(groupLabel);
    reportRequestGroup(group, {serverUrl: this.serverUrl, groupLabel});
  }
}

/**
 * The requests of one flow, such as a cold start. It ends when no request has run for the average time of an answer.
 */
export class RequestGroup {
  readonly startTime = Date.now();

  /** How often each URL was answered, with the metrics of its first answer. */
  readonly urls = new Map<string, {count: number; metrics: RequestMetrics}>();
  totalSize = 0;
  totalCompressedSize = 0;
  private activeCount = 0;
  private completionTimer?: ReturnType<typeof setTimeout>;

  constructor(private readonly onComplete: () => void) {}

  get firstAnswers(): RequestMetrics[] {
    return Array.from(this.urls.values(), ({metrics}) => metrics);
  }

  incrementRequestCount(): void {
    this.activeCount += 1;
    clearTimeout(this.completionTimer);
  }

  trackRequest(url: string, metrics: RequestMetrics): void {
    const entry = this.urls.get(url) ?? {count: 0, metrics};
    this.urls.set(url, {...entry, count: entry.count + 1});
    this.totalSize += metrics.size;
    this.totalCompressedSize += metrics.compressedSize;
  }

  decrementRequestCount(): void {
    this.activeCount -= 1;
    if (this.activeCount === 0) {
      this.completionTimer = setTimeout(this.onComplete, averageLatency(this.firstAnswers));
    }
  }
}
