/**
 * Types a performance report: samples, split into counters and histograms, under one set of
 * labels.
 */
export type PerformanceSample = {
  metric: string;
  value: number;
  timestamp: number;
  label?: {network_request_group: string};
};

export type PerformanceReport = {
  version: string;
  labels: {platform: string; agent: string};
  start: number;
  end: number;
  counters: PerformanceSample[];
  histograms: PerformanceSample[];
};
