import {useState} from 'react';

import {useNextTry} from './use_next_try';

type Page = {posts: readonly unknown[]} | {error: unknown};

/**
 * `hasFailed` holds until a page has come: the oldest stored post is then no beginning.
 * `mayAsk` is whether the server may be asked for older posts: no longer after a page of fewer than `fullPage`, and not
 * for a while after a failed one, since a list whose end is in view would ask again at once.
 */
export function useMorePages(fullPage: number) {
  const [lastPage, setLastPage] = useState<'full' | 'short' | 'failed'>('full');
  const [hasFailed, setHasFailed] = useState(false);

  useNextTry({hasFailed, isTrying: lastPage !== 'failed'}, () => setLastPage('full'));

  function takePage(page: Page) {
    setHasFailed('error' in page);
    if ('error' in page) {
      setLastPage('failed');
    } else {
      setLastPage(page.posts.length < fullPage ? 'short' : 'full');
    }
  }

  return {mayAsk: lastPage === 'full', hasFailed, takePage};
}
