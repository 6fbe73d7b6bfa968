import {useState} from 'react';

import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';

export const TYPING_PAUSE_MS = 200;

/** Stops asking while the term only extends one that found nothing. `search` gives `undefined` if it fails. */
export function useServerSearch<T>(term: string | undefined, search: (term: string) => Promise<T[] | undefined>) {
  const [fruitless, setFruitless] = useState('');
  const isHopeless = fruitless !== '' && term?.startsWith(fruitless);
  if (fruitless && !isHopeless) {
    setFruitless('');
  }

  const {result = [], isLoading} = useDelayedSearch({
    term: isHopeless ? undefined : term,
    waitMs: TYPING_PAUSE_MS,
    async search(wanted) {
      const found = await search(wanted);
      if (found?.length === 0) {
        setFruitless(wanted);
      }
      return found;
    },
  });
  return {found: result, isLoading};
}
