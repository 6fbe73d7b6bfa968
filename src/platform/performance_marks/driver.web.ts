import type {PerformanceMarksDriver} from '.';

// A page's clock starts when the page is asked for.
export const driver: PerformanceMarksDriver = {launchTime: () => 0};
