import {useEffect, useEffectEvent, useState} from 'react';

import {logError} from '@/utils/log';

type DelayedSearch<Result> = {
  /** An empty string is searched too. While undefined, nothing is searched and the last result is dropped. */
  term: string | undefined;
  /** The list or server that is searched, if it can change. After a change, the term is searched again. */
  source?: unknown;
  waitMs: number;
  /** Resolves to undefined after a failure. */
  search: (term: string) => Promise<Result>;
};

/** Searches after a pause in typing. While it `isLoading`, the result is still that of the term before. */
export function useDelayedSearch<Result>({term, source, waitMs, search}: DelayedSearch<Result>) {
  const [answer, setAnswer] = useState<{term: string; result: Result | undefined}>();
  const [attempt, setAttempt] = useState(0);
  if (term === undefined && answer) {
    setAnswer(undefined);
  }

  const run = useEffectEvent((wanted: string) =>
    search(wanted).catch((error: unknown) => {
      logError('A search failed', error);
      return undefined;
    }),
  );
  useEffect(() => {
    if (term === undefined) {
      return undefined;
    }
    let isWanted = true;
    const timer = setTimeout(async () => {
      const result = await run(term);
      if (isWanted) {
        setAnswer({term, result});
      }
    }, waitMs);
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [term, source, waitMs, attempt]);

  function retry() {
    setAnswer(undefined);
    setAttempt(attempt + 1);
  }

  const isLoading = term !== answer?.term;
  return {
    result: answer?.result,
    isLoading,
    hasFailed: !isLoading && answer !== undefined && answer.result === undefined,
    retry,
  };
}
