import {createStore} from './store';

/** A page may hold nothing to show and still have more behind it. */
type Page<Item> = {items: Item[]; hasMore: boolean};

/** Pages count from 0. Gives nothing when it fails. */
export type FetchPage<Item> = (page: number) => Promise<Page<Item> | undefined>;

/** More than a tall screen holds: only a list that can be scrolled asks for the rest. */
const ENOUGH_ITEMS = 30;

/** A list of the server's, as far as it has been loaded. A page that did not come is asked for again. */
export function createPages<Item extends {id: string}>(fetchPage: FetchPage<Item>) {
  const state = createStore<{items: Item[]; isLoading: boolean; hasFailed?: boolean; hasMore: boolean}>({
    items: [],
    isLoading: true,
    hasMore: true,
  });
  // Items that are added on the server meanwhile move others to the next page, where they would appear twice.
  const byId = new Map<string, Item>();
  let nextPage = 0;
  let hasMore = true;
  let isBusy = false;

  async function loadMore() {
    if (isBusy || !hasMore) {
      return;
    }
    isBusy = true;
    const hasFailed = !(await loadUpTo(Math.max(byId.size + 1, ENOUGH_ITEMS)));
    isBusy = false;
    state.set({items: [...byId.values()], isLoading: false, hasFailed, hasMore});
  }

  async function loadUpTo(count: number) {
    while (hasMore && byId.size < count) {
      state.set({items: [...byId.values()], isLoading: true, hasMore});
      const page = await fetchPage(nextPage);
      if (!page) {
        return false;
      }
      nextPage++;
      hasMore = page.hasMore;
      page.items.forEach((item) => byId.set(item.id, item));
    }
    return true;
  }

  return {state, loadMore};
}

export type Pages<Item extends {id: string}> = ReturnType<typeof createPages<Item>>;

/** For a list whose end is an empty page. */
export function pageOf<Item>(items: Item[] | undefined): Page<Item> | undefined {
  return items && {items, hasMore: items.length > 0};
}
