import type {HttpMethod} from '@/platform/http';

/** The flow that caused a request, like "Cold Start" or "Login". It serves the metrics and never reaches the server. */
export type RequestGroupLabel = string;

export type RequestOptions = {
  method: HttpMethod;
  body?: unknown;
  /** For this request only; they replace the client's own of the same name. */
  headers?: Record<string, string>;
  groupLabel?: RequestGroupLabel;
  noRetry?: boolean;
  /** For a POST that changes nothing. It is repeated like a GET. */
  onlyReads?: boolean;
  /** For a POST that may come some seconds late. It is repeated if the server refuses it as one too many. */
  mayWait?: boolean;
  /** A success whose data fails this test counts as a failure. If not given, only a page of HTML does. */
  shape?: (data: unknown) => boolean;
  timeoutInterval?: number;
};
