import type {HttpMethod, RequestOptions as HttpOptions} from '@/platform/http';

/** The flow that caused a request, like "Cold Start" or "Login". It serves the metrics and never reaches the server. */
export type RequestGroupLabel = string;

export type RequestOptions = HttpOptions & {
  method: HttpMethod;
  groupLabel?: RequestGroupLabel;
  /** A success whose data fails this test counts as a failure. If not given, only a page of HTML does. */
  shape?: (data: unknown) => boolean;
};
