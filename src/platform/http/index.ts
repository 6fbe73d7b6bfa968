import {HttpConnection} from './http_connection';
import type {HttpClient, HttpConfig} from './types';

export {inAttempts, repeatWhileRefused, unlessSilent} from './attempts';
export {clearCookiesForServer, getCSRFFromCookie} from './cookies';
export {followRedirects, pageInfo} from './foreign_hosts';
export {plainFetch} from './plain_fetch';
export {type SessionAttributeField, sessionAttributes} from './session_attributes';
export {type ProgressListener, startTransfer, type Transfer} from './transfer';
export {CANCELLED, INVALID_CERTIFICATE, isCancelled, isTimedOut, isTooLong, TransportError} from './transport_error';
export type {
  CertificateError,
  HttpAnswer,
  HttpClient,
  HttpConfig,
  HttpHeaders,
  HttpMethod,
  RequestMetrics,
  RequestOptions,
  UploadAnswer,
} from './types';

export function createHttpClient(serverUrl: string, config: HttpConfig): HttpClient {
  return new HttpConnection(serverUrl, config);
}
