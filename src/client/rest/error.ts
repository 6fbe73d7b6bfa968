import type {MessageDescriptor} from 'react-intl';

import {type HttpHeaders, isTooLong} from '@/platform/http';
import {cleanUrlForLogging} from '@/utils/url/logging';

type ClientErrorProps = Pick<
  ClientError,
  'message' | 'url' | 'intl' | 'server_error_id' | 'status_code' | 'isPage' | 'details' | 'headers'
>;

/** What every operation of the client throws. Tell failures apart by `server_error_id` or `status_code`. */
export class ClientError extends Error {
  /** The request's path, or the server's address when it could not be reached at all. */
  readonly url: string;

  /** What to tell the user. */
  readonly intl?: MessageDescriptor;
  readonly server_error_id?: string;
  readonly status_code?: number;

  /** Whether the answer was an HTML page. */
  readonly isPage?: boolean;

  /** The transport's failure, when no answer came. */
  readonly details?: unknown;
  readonly headers?: HttpHeaders;

  constructor(
    private readonly serverUrl: string,
    {url, ...props}: ClientErrorProps,
  ) {
    // `super` gets no message, so that `message` is an ordinary field, which copies of the error keep.
    super();
    Object.assign(this, props);
    this.url = url;
  }

  override toString(): string {
    return `${this.message}: ${cleanUrlForLogging(this.serverUrl, this.url)}`;
  }
}

/** Whether the server has sent more than is read at once. Asked again, it would do the same. */
export function isAnswerTooLong(error: unknown): boolean {
  return error instanceof ClientError && isTooLong(error.details);
}

/** The value of a header, in whatever case its name was sent. */
export function getResponseHeader(headers: HttpHeaders | undefined, name: string): string | undefined {
  return Object.entries(headers ?? {}).find(([key]) => key.toLowerCase() === name.toLowerCase())?.[1];
}
