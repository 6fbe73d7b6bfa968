import {metricsSink} from '@/client/request_group_report';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {isShareOpen} from '@/platform/device';
import {logFile} from '@/platform/logs';
import {shareEntry} from '@/platform/share_entry';
import {writeLine} from '@/utils/log';

/** Fills the slots through which low modules call upwards. The app and the test kit call it before anything else. */
export function startUp(): void {
  isShareOpen.fill(shareEntry.isOpen);
  metricsSink.fill((...sample) => PerformanceMetricsManager.collectNetworkRequestData(...sample));
  writeLine.fill(logFile.write);

  PerformanceMetricsManager.init();
}
