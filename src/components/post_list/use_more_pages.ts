import {useState} from 'react';

import {useNextTry} from './use_next_try';

type Page = {posts: readonly unknown[]} | {error: unknown};

/**
 * Keeps track of whether the server may have older posts. `mayAsk` is false after an empty page, which can still hold
 * `repeated` posts, and for a while after a failure, because a list whose end is in view would ask again at once.
 * `hasFailed` stays true until a page arrives: until then, the oldest stored post must not be shown as the beginning.
 */
export function useMorePages(repeated = 0) {
  const [lastPage, setLastPage] = useState<'unknown' | 'filled' | 'empty' | 'failed'>('unknown');
  const [hasFailed, setHasFailed] = useState(false);

  useNextTry({hasFailed, isTrying: lastPage !== 'failed'}, () => setLastPage('unknown'));

  function takePage(page: Page) {
    setHasFailed('error' in page);
    if ('error' in page) {
      setLastPage('failed');
    } else {
      setLastPage(page.posts.length > repeated ? 'filled' : 'empty');
    }
  }

  return {
    mayAsk: lastPage === 'unknown' || lastPage === 'filled',
    hasFailed,
    hasPage: lastPage === 'filled' || lastPage === 'empty',
    takePage,
  };
}
