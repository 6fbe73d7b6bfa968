import {defineMessage, type MessageDescriptor} from 'react-intl';

import {RequestGroups} from '@/client/request_groups';
import {RequestMetricsManager} from '@/client/request_metrics';
import {Events} from '@/constants/events';
import {
  HEADER_ACCEPT,
  HEADER_AUTH,
  HEADER_BEARER,
  HEADER_CACHE_CONTROL,
  HEADER_DATE,
  HEADER_TOKEN,
  HEADER_X_CSRF_TOKEN,
  HEADER_X_TAVRINELLE_PREAUTH_SECRET,
  HEADER_X_VERSION_ID,
} from '@/constants/headers';
import {LocalConfig} from '@/constants/local_config';
import {setServerCredentials} from '@/database/credentials';
import {events} from '@/platform/events';
import {type HttpAnswer, type HttpClient, type HttpHeaders, isTimedOut} from '@/platform/http';
import {startDetached} from '@/utils/detached';
import {noteAnswer} from '@/utils/server_answers';
import {noteServerTime} from '@/utils/server_time';
import {semverFromServerVersion} from '@/utils/server_version';
import {ensureString, isRecord} from '@/utils/type_tests';

import {ClientError, getResponseHeader} from './error';
import type {RequestOptions} from './request_options';
import {isNoPage} from './shapes';

const NO_ANSWER = defineMessage({
  id: 'mobile.request.no_answer',
  defaultMessage: "Couldn't reach the server. Check your connection and try again.",
});
const TOO_SLOW = defineMessage({
  id: 'mobile.request.too_slow',
  defaultMessage: 'No answer has come in time. Please try again later.',
});
const SERVER_TROUBLE = defineMessage({
  id: 'mobile.request.server_trouble',
  defaultMessage: 'The server ran into a problem. Please try again later.',
});
const INVALID_RESPONSE = defineMessage({
  id: 'mobile.request.invalid_response',
  defaultMessage: 'Received invalid response from the server.',
});

/** Sends every request to one server. Sets its headers, reads those of the answer, and reports failures. */
export class ClientTracking {
  readonly urlVersion = '/api/v4';
  readonly requestHeaders: HttpHeaders = {};
  enableLogging = false;
  csrfToken = '';
  serverVersion = '';

  /** False until somebody has signed in through this client. */
  hasToken = false;
  private readonly requestGroups: RequestGroups;

  constructor(readonly apiClient: HttpClient) {
    this.requestGroups = new RequestGroups(apiClient.baseUrl);
  }

  /** Uses the credentials for later requests, and stores them for the next start of the app. */
  setClientCredentials(token: string, preauthSecret?: string): void {
    this.setCredentialHeaders(token, preauthSecret);
    startDetached(setServerCredentials(this.apiClient.baseUrl, token, preauthSecret), 'Storing credentials');
  }

  /**
   * Stores nothing, unlike `setClientCredentials`: a new client would delete a stored secret that could not be read.
   */
  setCredentialHeaders(token: string, preauthSecret?: string): void {
    this.hasToken = token !== '';
    this.requestHeaders[HEADER_AUTH] = `${HEADER_BEARER} ${token}`;
    if (preauthSecret) {
      this.requestHeaders[HEADER_X_TAVRINELLE_PREAUTH_SECRET] = preauthSecret;
    } else {
      delete this.requestHeaders[HEADER_X_TAVRINELLE_PREAUTH_SECRET];
    }
  }

  setCSRFToken(token: string): void {
    this.csrfToken = token;
  }

  /** The headers of every request, including uploads, downloads and pictures, which do not go through `doFetch`. */
  getRequestHeaders(method: string): HttpHeaders {
    const headers: HttpHeaders = {...this.requestHeaders, [HEADER_ACCEPT]: 'application/json'};
    if (this.csrfToken && method.toLowerCase() !== 'get') {
      headers[HEADER_X_CSRF_TOKEN] = this.csrfToken;
    }
    return headers;
  }

  /** Returns the answer's data or, with `dataOnly` off, the whole answer. Throws a `ClientError`. */
  async doFetchWithTracking(
    url: string,
    {shape = isNoPage, ...options}: RequestOptions,
    dataOnly = true,
  ): Promise<unknown> {
    const answer = await this.send(url, options);
    this.noteServerVersion(answer.headers);
    this.noteRenewedToken(answer.headers);
    if (!answer.ok) {
      throw this.refusal(url, answer);
    }
    if (!shape(answer.data)) {
      throw this.invalidResponse(url, new Error('The answer has the wrong shape, and was dropped'));
    }
    noteAnswer(this.apiClient.baseUrl);
    return dataOnly ? (answer.data ?? {}) : answer;
  }

  private async send(url: string, {method, groupLabel, headers, ...options}: RequestOptions): Promise<HttpAnswer> {
    const serverUrl = this.apiClient.baseUrl;
    const group = groupLabel && LocalConfig.CollectNetworkMetrics ? this.requestGroups.of(groupLabel) : undefined;
    const tracking = RequestMetricsManager.startRequestTracking();
    group?.incrementRequestCount();
    try {
      const answer = await this.apiClient.request(method, url, {
        ...options,
        headers: {...this.getRequestHeaders(method), ...headers},
      });
      group?.trackRequest(url, answer.metrics);
      if (method !== 'get') {
        // Such an answer never comes from a cache, so its date is the present time.
        noteServerTime(serverUrl, getResponseHeader(answer.headers, HEADER_DATE), answer.metrics);
      }
      RequestMetricsManager.completeRequestTracking(serverUrl, tracking);
      return answer;
    } catch (details) {
      RequestMetricsManager.cancelRequestTracking(serverUrl, tracking);
      throw this.invalidResponse(url, details, isTimedOut(details) ? TOO_SLOW : NO_ANSWER);
    } finally {
      group?.decrementRequestCount();
    }
  }

  protected invalidResponse(url: string, details: unknown, intl: MessageDescriptor = INVALID_RESPONSE): ClientError {
    const message = INVALID_RESPONSE.defaultMessage;
    return new ClientError(this.apiClient.baseUrl, {message, intl, url, details});
  }

  private noteServerVersion(headers: HttpHeaders) {
    const serverVersion = semverFromServerVersion(getResponseHeader(headers, HEADER_X_VERSION_ID));
    const mayBeCached = Boolean(getResponseHeader(headers, HEADER_CACHE_CONTROL));
    if (serverVersion && !mayBeCached && serverVersion !== this.serverVersion) {
      this.serverVersion = serverVersion;
      events.emit(Events.SERVER_VERSION_CHANGED, {serverUrl: this.apiClient.baseUrl, serverVersion});
    }
  }

  private noteRenewedToken(headers: HttpHeaders) {
    const token = getResponseHeader(headers, HEADER_TOKEN);
    if (token) {
      this.setClientCredentials(token, this.requestHeaders[HEADER_X_TAVRINELLE_PREAUTH_SECRET]);
    }
  }

  /** The error for an answer whose status says that the request was refused. */
  refusal(url: string, {code, data, headers}: {code: number; data?: unknown; headers?: HttpHeaders}): ClientError {
    const body = isRecord(data) ? data : {};
    const message = ensureString(body.message);
    return new ClientError(this.apiClient.baseUrl, {
      message: message || `Response with status code ${code}`,
      intl: message ? undefined : SERVER_TROUBLE,
      server_error_id: ensureString(body.id) || undefined,
      status_code: code,
      isPage: !isNoPage(data),
      url,
      headers,
    });
  }
}
