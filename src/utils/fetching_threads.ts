import {createServerStore} from './store';

/** The threads whose posts are being fetched. */
const fetching = createServerStore(false);

/** The threads whose last fetch has failed, so that their stored replies may not be all. */
const failed = createServerStore(false);

export function setFetchingThreadState(serverUrl: string, rootId: string, isFetching: boolean): void {
  fetching.of(serverUrl, rootId).set(isFetching);
}

export function setThreadFetchFailed(serverUrl: string, rootId: string, hasFailed: boolean): void {
  failed.of(serverUrl, rootId).set(hasFailed);
}

export function useHasThreadFetchFailed(serverUrl: string, rootId: string): boolean {
  return failed.of(serverUrl, rootId).useValue();
}

export function useFetchingThreadState(serverUrl: string, rootId: string): boolean {
  return fetching.of(serverUrl, rootId).useValue();
}
