import {aChannel} from '@test/fixtures';

import {createPages} from './pages';

/** Has pages of these sizes, followed by the empty one that ends the list. */
function pagesOf(sizes: number[]) {
  const asked: number[] = [];
  const pages = createPages(async (page) => {
    asked.push(page);
    const items = Array.from({length: sizes[page] ?? 0}, (_, index) => aChannel({id: `${page}-${index}`}));
    return {items, hasMore: page < sizes.length};
  });
  return {...pages, asked};
}

test.each([
  {name: 'stops once the list is filled', sizes: [30, 5], loads: 1, asked: [0], shown: 30},
  {name: 'goes on until the list is filled', sizes: [24, 0, 7, 5], loads: 1, asked: [0, 1, 2], shown: 31},
  {name: 'passes over pages with nothing to show', sizes: [30, 0, 1, 5], loads: 2, asked: [0, 1, 2], shown: 31},
  {name: 'asks no more after the last page', sizes: [3], loads: 3, asked: [0, 1], shown: 3},
])('loading $name', async ({sizes, loads, asked, shown}) => {
  const pages = pagesOf(sizes);
  for (let load = 0; load < loads; load++) {
    await pages.loadMore();
  }
  expect(pages.asked).toEqual(asked);
  expect(pages.state.get().items).toHaveLength(shown);
  expect(pages.state.get().isLoading).toBe(false);
});

test('a second call while a page is on its way neither repeats nor skips a page', async () => {
  const pages = pagesOf([30, 30, 30]);
  await Promise.all([pages.loadMore(), pages.loadMore()]);
  await pages.loadMore();
  expect(pages.asked).toEqual([0, 1]);
  expect(pages.state.get().items).toHaveLength(60);
});

test('a page that failed is asked for again', async () => {
  const fetchPage = jest
    .fn()
    .mockResolvedValueOnce(undefined)
    .mockResolvedValue({items: [aChannel()], hasMore: false});
  const pages = createPages(fetchPage);
  await pages.loadMore();
  expect(pages.state.get().hasFailed).toBe(true);
  await pages.loadMore();
  expect(fetchPage.mock.calls).toEqual([[0], [0]]);
  expect(pages.state.get()).toEqual({items: [aChannel()], isLoading: false, hasFailed: false, hasMore: false});
});

test('an item that has moved on to the next page is listed once', async () => {
  const pages = createPages(async (page) => ({items: [{id: 'moved'}, {id: `${page}`}], hasMore: page === 0}));
  await pages.loadMore();
  expect(pages.state.get().items.map(({id}) => id)).toEqual(['moved', '0', '1']);
});
