import type {PerformanceMarksDriver} from '.';

const native: Performance & {rnStartupTiming?: {startTime?: number | null}} = performance;

export const driver: PerformanceMarksDriver = {
  launchTime: () => native.rnStartupTiming?.startTime ?? performance.now(),
};
