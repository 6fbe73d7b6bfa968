import {type ActionResult, requestAction} from '@/actions/frame';
import type {PerformanceReport} from '@/types/performance';

export function sendPerformanceReport(serverUrl: string, report: PerformanceReport): Promise<ActionResult> {
  return requestAction('sendPerformanceReport', serverUrl, async (client) => {
    await client.sendPerformanceReport(report);
    return {};
  });
}
