export type TimeValue = number | string | Date;
