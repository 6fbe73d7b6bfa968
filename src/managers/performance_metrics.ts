import type {MetricSource, NetworkRequestMetrics} from '@/client/request_group_report';
import {appState} from '@/platform/app_state';
import {type Mark, marks} from '@/platform/performance_marks';
import type {Subscription} from '@/platform/types';
import {logDebug, logInfo} from '@/utils/log';
import {perServer} from '@/utils/per_server';
import {ensureString} from '@/utils/type_tests';

import {Batcher} from './performance_batcher';

/** The screen that a launch shows first. */
type LoadTarget = 'HOME' | 'CHANNEL' | 'THREAD';

type MetricName = 'mobile_channel_switch' | 'mobile_team_switch';

const LOAD_METRIC = 'mobile_load';
const INTERACTION_MARK = 'tti';

/** Measures how fast the app is, for the servers that ask for it. Nothing here waits for the network. */
export class PerformanceMetricsManagerSingleton {
  private readonly batchers = perServer(
    (serverUrl) => new Batcher(serverUrl),
    (batcher) => batcher.discard(),
  );
  private target?: LoadTarget;
  private hasRegisteredLoad = false;
  private appStateSubscription?: Subscription;

  /** From now on, what has been gathered is sent whenever the app leaves the foreground. */
  init(): void {
    let wasActive = appState.current() === 'active';
    this.appStateSubscription?.remove();
    this.appStateSubscription = appState.onChange((state) => {
      if (wasActive && state !== 'active') {
        this.batchers.serverUrls().forEach((serverUrl) => this.batchers.get(serverUrl).forceSend());
      }
      wasActive = state === 'active';
    });
  }

  setLoadTarget(target: LoadTarget): void {
    this.target = target;
  }

  /** For launches whose time says nothing about the app: a sign-in, a share. */
  skipLoadMetric(): void {
    this.hasRegisteredLoad = true;
  }

  /** Call this when a screen shows its content. Only the first time counts, on the screen that the launch opens. */
  finishLoad(target: LoadTarget, serverUrl: string): void {
    if (target === this.target && !this.hasRegisteredLoad) {
      this.hasRegisteredLoad = true;
      this.addSample(serverUrl, LOAD_METRIC, marks.measure(LOAD_METRIC, 'nativeLaunchStart'));
    }
  }

  startMetric(name: MetricName): void {
    this.mark(name, {detail: 'startMetric'});
  }

  mark(name: MetricName, options?: {detail?: string}): void {
    marks.mark(name, options?.detail);
  }

  /** Measures from the only mark until now, or from the first mark to the last if there are several. */
  endMetric(name: MetricName, serverUrl: string): void {
    const steps = marks.find(name);
    if (steps.length === 1) {
      this.addSample(serverUrl, name, marks.measure(`measure_${name}`, name));
    } else if (steps.length > 1) {
      const duration = steps[steps.length - 1].startTime - steps[0].startTime;
      logSteps(name, steps, duration);
      this.addSample(serverUrl, name, duration);
    }
    marks.clear(name);
  }

  startTimeToInteraction(options?: {detail?: string}): void {
    marks.mark(INTERACTION_MARK, options?.detail);
  }

  /** For the log only. Nothing when it was not started. */
  measureTimeToInteraction(): number | undefined {
    if (marks.find(INTERACTION_MARK).length === 0) {
      return undefined;
    }
    const duration = marks.measure('TTI', INTERACTION_MARK);
    marks.clear(INTERACTION_MARK);
    logDebug('Time to Interaction', duration);
    return duration;
  }

  collectNetworkRequestData(metric: NetworkRequestMetrics, value: number, {serverUrl, groupLabel}: MetricSource): void {
    this.batchers
      .get(serverUrl)
      .addToBatch({metric, value, timestamp: Date.now(), label: {network_request_group: groupLabel}});
  }

  private addSample(serverUrl: string, metric: string, value: number) {
    this.batchers.get(serverUrl).addToBatch({metric, value, timestamp: Date.now()});
  }
}

export const PerformanceMetricsManager = new PerformanceMetricsManagerSingleton();

function logSteps(name: MetricName, steps: Mark[], total: number) {
  const line = (label: string, ms: number) => `${label.padEnd(15)}${ms.toFixed(2).padStart(8)}ms`;
  const detailOf = ({detail}: Mark) => ensureString(detail) || 'no detail';
  const lines = steps.slice(1).map((step, index) => {
    const before = steps[index];
    return `${line(`Mark ${index} => ${index + 1}:`, step.startTime - before.startTime)}    [${detailOf(before)} => ${detailOf(step)}]`;
  });
  logInfo([`Performance marks for ${name}:`, ...lines, line('Total:', total)].join('\n'));
}
