import {createServerStore, createStore} from './store';

/** By root post id: whether the posts of that thread are being fetched. */
export const subject = createStore<Readonly<Record<string, boolean | undefined>>>({});

/** The threads whose last fetch has failed, so that their stored replies may not be all. */
const failed = createServerStore(false);

export function setFetchingThreadState(rootId: string, isFetching: boolean): void {
  subject.set({...subject.get(), [rootId]: isFetching});
}

export function setThreadFetchFailed(serverUrl: string, rootId: string, hasFailed: boolean): void {
  failed.of(serverUrl, rootId).set(hasFailed);
}

export function useHasThreadFetchFailed(serverUrl: string, rootId: string): boolean {
  return failed.of(serverUrl, rootId).useValue();
}

export function useFetchingThreadState(rootId: string): boolean {
  return subject.useValue()[rootId] ?? false;
}
