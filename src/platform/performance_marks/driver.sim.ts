import type {PerformanceMarksDriver} from '.';

export const driver: PerformanceMarksDriver = {launchTime: () => performance.now()};
