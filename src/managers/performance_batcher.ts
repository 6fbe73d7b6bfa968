import {sendPerformanceReport} from '@/actions/remote/performance';
import {MINUTE} from '@/constants/durations';
import {findServerDatabase} from '@/database/manager/open_databases';
import {getConfigBooleanValue} from '@/database/queries/config';
import {device} from '@/platform/device';
import type {PerformanceReport, PerformanceSample} from '@/types/performance';
import {startDetached} from '@/utils/detached';
import {logDebug} from '@/utils/log';

const MAX_BATCH_SIZE = 100;
const INTERVAL_TIME = MINUTE;

/** Gathers the samples of one server and reports them together, if that server wants them. */
export class Batcher {
  private batch: PerformanceSample[] = [];
  private sendTimeout?: ReturnType<typeof setTimeout>;

  constructor(private readonly serverUrl: string) {}

  addToBatch(sample: PerformanceSample): void {
    logDebug('Performance metric:', sample);
    this.sendTimeout ??= setTimeout(() => this.forceSend(), INTERVAL_TIME);
    this.batch.push(sample);
    if (this.batch.length >= MAX_BATCH_SIZE) {
      this.forceSend();
    }
  }

  forceSend(): void {
    clearTimeout(this.sendTimeout);
    this.sendTimeout = undefined;
    if (this.batch.length > 0) {
      startDetached(this.sendBatch(this.batch), 'Sending the performance report');
      this.batch = [];
    }
  }

  discard(): void {
    clearTimeout(this.sendTimeout);
    this.batch = [];
  }

  private async sendBatch(samples: PerformanceSample[]) {
    const database = findServerDatabase(this.serverUrl);
    if (database && (await getConfigBooleanValue(database, 'EnableClientMetrics'))) {
      await sendPerformanceReport(this.serverUrl, getReport(samples));
    }
  }
}

function getReport(samples: PerformanceSample[]): PerformanceReport {
  const times = samples.map(({timestamp}) => timestamp);
  const start = Math.min(...times);
  return {
    version: '0.1.0',
    labels: {platform: device.platform, agent: 'rnapp'},
    start,
    end: Math.max(...times, start + 1),
    counters: [],
    histograms: samples,
  };
}
