import {LocalConfig} from '@/constants/local_config';
import {device} from '@/platform/device';
import {preciseNow} from '@/platform/time';

import {logInfo} from './log';

type ListMetrics = {
  initialRenderStart: number;
  initialRenderDuration?: number;
  postCount: number;
  initiallyRenderedCount?: number;
  initiallyViewableCount?: number;
  markdownParseTimes: number[];
};

const DOUBLE_RULE = '═'.repeat(55);
const SINGLE_RULE = '─'.repeat(55);

/** For developers: logs how long a list takes to show its first rows. It does nothing until it is switched on. */
class Tracker {
  private readonly enabled = LocalConfig.EnablePostListPerformance;
  private readonly metrics = new Map<string, ListMetrics>();

  isEnabled(): boolean {
    return this.enabled;
  }

  startInitialRender(channelId: string, threadId: string | undefined, postCount: number): void {
    if (!this.enabled) {
      return;
    }
    const key = keyOf(channelId, threadId);
    const isTracked = this.metrics.has(key);
    if (!isTracked) {
      this.metrics.set(key, {initialRenderStart: preciseNow(), postCount, markdownParseTimes: []});
    }
    logInfo(
      `[PostListPerf] Initial render started${isTracked ? ' (already tracking)' : ''}: ${key} (${postCount} posts)`,
    );
  }

  endInitialRender(channelId: string, threadId: string | undefined, rendered: number, viewable: number): void {
    const list = this.find(channelId, threadId);
    if (!list || list.initialRenderDuration !== undefined) {
      return;
    }
    list.initialRenderDuration = preciseNow() - list.initialRenderStart;
    list.initiallyRenderedCount = rendered;
    list.initiallyViewableCount = viewable;
    logInfo(
      `[PostListPerf] Initial render completed: ${keyOf(channelId, threadId)} in ${ms(list.initialRenderDuration)}`,
    );
    logInfo(`  Total: ${list.postCount} posts | Rendered: ${rendered || '?'} | Viewable: ${viewable || '?'}`);
  }

  trackMarkdownParse(
    channelId: string,
    threadId: string | undefined,
    postId: string,
    length: number,
    duration: number,
  ): void {
    const list = this.find(channelId, threadId);
    if (list) {
      list.markdownParseTimes.push(duration);
      logInfo(`[PostListPerf] Markdown parse for post ${postId.slice(0, 8)}: ${length} chars in ${ms(duration)}`);
    }
  }

  printSummary(channelId: string, threadId?: string): void {
    if (this.enabled) {
      const list = this.find(channelId, threadId);
      const lines = list ? reportOf(keyOf(channelId, threadId), list) : ['[PostListPerf] No metrics available'];
      lines.forEach((line) => logInfo(line));
    }
  }

  clearMetrics(channelId: string, threadId?: string): void {
    this.metrics.delete(keyOf(channelId, threadId));
  }

  private find(channelId: string, threadId?: string) {
    return this.enabled ? this.metrics.get(keyOf(channelId, threadId)) : undefined;
  }
}

export const PostListPerformanceTracker = new Tracker();

function keyOf(channelId: string, threadId?: string) {
  return threadId ? `${channelId}:${threadId}` : channelId;
}

function ms(duration: number | undefined) {
  return duration === undefined ? 'N/A' : `${duration.toFixed(2)}ms`;
}

function reportOf(key: string, {initialRenderDuration: duration, ...list}: ListMetrics): string[] {
  const times = [...list.markdownParseTimes].sort((a, b) => a - b);
  const total = times.reduce((sum, time) => sum + time, 0);
  const percentiles = times.length > 0 ? [50, 95, 99] : [];
  return [
    '',
    DOUBLE_RULE,
    '  POST LIST PERFORMANCE REPORT',
    DOUBLE_RULE,
    `  Channel/Thread: ${key}`,
    `  Architecture:   ${device.architecture}`,
    `  Platform:       ${device.platform}`,
    `  Post Count:     ${list.postCount}`,
    SINGLE_RULE,
    '  INITIAL RENDER',
    `    Duration:      ${ms(duration)}`,
    `    TTI:           ${duration ? `${(duration / 1000).toFixed(3)}s` : 'N/A'}`,
    `    Total Posts:   ${list.postCount}`,
    `    Rendered:      ${list.initiallyRenderedCount || 'N/A'}`,
    `    Viewable:      ${list.initiallyViewableCount || 'N/A'}`,
    SINGLE_RULE,
    '  MARKDOWN PARSING',
    `    Parse Count:  ${times.length}`,
    `    Total Time:   ${ms(total)}`,
    `    Avg per Post: ${ms(times.length > 0 ? total / times.length : undefined)}`,
    ...percentiles.map((rank) => `    P${rank}:          ${ms(times[Math.floor((times.length * rank) / 100)])}`),
    DOUBLE_RULE,
    '',
  ];
}
