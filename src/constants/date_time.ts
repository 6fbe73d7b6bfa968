import {DAY, HOUR, MINUTE, SECOND} from './durations';

export const DateTime = {
  SECONDS: {
    MINUTE: MINUTE / SECOND,
    HOUR: HOUR / SECOND,
    DAY: DAY / SECOND,
    DAYS_31: (31 * DAY) / SECOND,
    DAYS_366: (366 * DAY) / SECOND,
  },
} as const;

/** The steps in minutes that the system's time picker accepts. */
export const MINUTE_INTERVALS = [1, 2, 3, 4, 5, 6, 10, 12, 15, 20, 30] as const;
