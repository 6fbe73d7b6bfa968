import {createStore} from './store';

/** By root post id: whether the posts of that thread are being fetched. */
export const subject = createStore<Readonly<Record<string, boolean | undefined>>>({});

/** The threads whose last fetch has failed, so that their stored replies may not be all. */
const failed = createStore<ReadonlySet<string>>(new Set());

export function setFetchingThreadState(rootId: string, isFetching: boolean): void {
  subject.set({...subject.get(), [rootId]: isFetching});
}

export function setThreadFetchFailed(rootId: string, hasFailed: boolean): void {
  const others = [...failed.get()].filter((id) => id !== rootId);
  failed.set(new Set(hasFailed ? [...others, rootId] : others));
}

export function useHasThreadFetchFailed(rootId: string): boolean {
  return failed.useValue().has(rootId);
}

export function useFetchingThreadState(rootId: string): boolean {
  return subject.useValue()[rootId] ?? false;
}
