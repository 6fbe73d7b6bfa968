import {HEADER_ACCEPT_LANGUAGE} from '@/constants/headers';
import type {HttpAnswer} from '@/platform/http';

import type {RequestOptions} from './request_options';
import {ClientRoutes} from './routes';

type Extras = Omit<RequestOptions, 'method' | 'body'>;

/** The answer to a request that returns nothing but its success. */
export type StatusAnswer = {status?: string};

/** The base class of every area of the REST interface. An area keeps no state and catches no errors. */
export class ClientBase extends ClientRoutes {
  /** The answer's data, taken to be what the route promises; with `dataOnly` off, the whole answer. */
  doFetch<T>(path: string, options: RequestOptions, dataOnly?: true): Promise<T>;
  doFetch(path: string, options: RequestOptions, dataOnly: false): Promise<HttpAnswer>;
  doFetch(path: string, options: RequestOptions, dataOnly = true): Promise<unknown> {
    return this.doFetchWithTracking(path, options, dataOnly);
  }

  invalidate(): void {
    this.apiClient.invalidate();
  }

  getBaseRoute(): string {
    return this.apiClient.baseUrl;
  }

  getAPIRoute(): string {
    return this.getBaseRoute() + this.urlVersion;
  }

  /** Puts the server's URL before a path; any other address stays as it is. */
  getAbsoluteUrl(url: string): string {
    return url.startsWith('/') ? this.getBaseRoute() + url : url;
  }

  setAcceptLanguage(locale: string): void {
    this.requestHeaders[HEADER_ACCEPT_LANGUAGE] = locale;
  }

  protected get<T>(path: string, extras?: Extras): Promise<T> {
    return this.doFetch(path, {method: 'get', ...extras});
  }

  /** Returns a list, also when the server answers `null` for an empty one. Any other answer counts as a failure. */
  protected getList<T>(path: string, extras?: Extras): Promise<T[]> {
    return this.fetchList(path, {method: 'get', ...extras});
  }

  protected postForList<T>(path: string, body?: unknown, extras?: Extras): Promise<T[]> {
    return this.fetchList(path, {method: 'post', body, ...extras});
  }

  protected post<T>(path: string, body?: unknown, extras?: Extras): Promise<T> {
    return this.doFetch(path, {method: 'post', body, ...extras});
  }

  /** Asks for what the body names, such as the users of these ids. */
  protected lookUp<T>(path: string, body: unknown, extras?: Extras): Promise<T[]> {
    return this.postForList(path, body, {onlyReads: true, ...extras});
  }

  protected put<T>(path: string, body?: unknown, extras?: Extras): Promise<T> {
    return this.doFetch(path, {method: 'put', body, ...extras});
  }

  protected patch<T>(path: string, body?: unknown, extras?: Extras): Promise<T> {
    return this.doFetch(path, {method: 'patch', body, ...extras});
  }

  protected delete<T>(path: string, extras?: Extras): Promise<T> {
    return this.doFetch(path, {method: 'delete', ...extras});
  }

  private async fetchList<T>(path: string, {shape = Array.isArray, ...options}: RequestOptions): Promise<T[]> {
    const isListOrNull = (data: unknown) => data === null || shape(data);
    const {data} = await this.doFetch(path, {...options, shape: isListOrNull}, false);
    return (data ?? []) as T[];
  }
}
