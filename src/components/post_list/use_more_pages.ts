import {useState} from 'react';

import {useNextTry} from './use_next_try';

type Page = {posts: readonly unknown[]} | {error: unknown};

/**
 * Keeps track of whether the server may have posts before the oldest one. `mayAsk` is false after an empty page, which
 * can still hold `repeated` posts, until the list begins with another post, as after a long absence. It is also false
 * for a while after a failure, because a list whose end is in view would ask again at once. `hasFailed` stays true until
 * a page arrives: until then, the oldest stored post must not be shown as the beginning.
 */
export function useMorePages(oldestId: string | undefined, repeated = 0) {
  const [lastPage, setLastPage] = useState<'unknown' | 'filled' | 'empty' | 'failed'>('unknown');
  const [askedBefore, setAskedBefore] = useState<string>();
  const [hasFailed, setHasFailed] = useState(false);

  useNextTry({hasFailed, isTrying: lastPage !== 'failed'}, () => setLastPage('unknown'));

  function takePage(page: Page) {
    setHasFailed('error' in page);
    if ('error' in page) {
      setLastPage('failed');
    } else {
      setLastPage(page.posts.length > repeated ? 'filled' : 'empty');
      setAskedBefore(oldestId);
    }
  }

  return {
    mayAsk: lastPage === 'empty' ? oldestId !== askedBefore : lastPage !== 'failed',
    hasFailed,
    hasPage: lastPage === 'filled' || lastPage === 'empty',
    takePage,
  };
}
