import type {Observable} from 'rxjs';

import {SECOND} from '@/constants/durations';
import {preciseNow} from '@/platform/time';
import {select} from '@/utils/select';
import {createServerStore} from '@/utils/store';

type PerformanceState = 'normal' | 'slow';

type Tracking = {startTime: number};

const SLOW_REQUEST = 5 * SECOND;
const SLOW_IN_A_ROW = 3;

const slowInARow = createServerStore(0);

/** Finds out whether the connection to a server is slow, by how long its requests take. */
export const RequestMetricsManager = {
  startRequestTracking(): Tracking {
    return {startTime: preciseNow()};
  },

  completeRequestTracking(serverUrl: string, tracking: Tracking): void {
    const count = slowInARow.of(serverUrl);
    count.set(isSlow(tracking) ? count.get() + 1 : 0);
  },

  /** A failed request counts only if it was slow: one that fails at once says nothing about speed. */
  cancelRequestTracking(serverUrl: string, tracking: Tracking): void {
    if (isSlow(tracking)) {
      RequestMetricsManager.completeRequestTracking(serverUrl, tracking);
    }
  },

  observePerformanceState(serverUrl: string): Observable<PerformanceState> {
    return select(slowInARow.of(serverUrl).observe(), (count) => (count >= SLOW_IN_A_ROW ? 'slow' : 'normal'));
  },
};

function isSlow({startTime}: Tracking): boolean {
  return preciseNow() - startTime > SLOW_REQUEST;
}
