import {driver} from './driver';

export type Mark = {startTime: number; detail: unknown};

export interface PerformanceMarksDriver {
  /** When the process started, on the clock of `performance.now()`. */
  launchTime(): number;
}

const LAUNCH_MARK = 'nativeLaunchStart';

const marksByName = new Map<string, Mark[]>([[LAUNCH_MARK, [{startTime: driver.launchTime(), detail: undefined}]]]);

export const marks = {
  mark(name: string, detail?: unknown): void {
    marksByName.set(name, [...marks.find(name), {startTime: performance.now(), detail}]);
  },

  /** All of that name, in order. */
  find(name: string): Mark[] {
    return marksByName.get(name) ?? [];
  },

  /** The milliseconds since the latest `fromMark`; throws without one. */
  measure(name: string, fromMark: string): number {
    const start = marks.find(fromMark).at(-1);
    if (!start) {
      throw new Error(`Cannot measure ${name}: there is no mark ${fromMark}`);
    }
    return performance.now() - start.startTime;
  },

  clear(name: string): void {
    marksByName.delete(name);
  },
};
