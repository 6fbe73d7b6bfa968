import {createStore} from './store';

/** By root post id: whether the posts of that thread are being fetched. */
export const subject = createStore<Readonly<Record<string, boolean | undefined>>>({});

export function setFetchingThreadState(rootId: string, isFetching: boolean): void {
  subject.set({...subject.get(), [rootId]: isFetching});
}

export function useFetchingThreadState(rootId: string): boolean {
  return subject.useValue()[rootId] ?? false;
}
