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
