import {useState} from 'react';

import {startDetached} from '../detached';
import {isFailure} from '../errors';
import {useDidMount} from './use_did_mount';
import {useLatestCallback} from './use_latest_callback';

export type Fetching = ReturnType<typeof useFetchOnOpen>;

/** Loads when a screen opens, and again when its list is pulled down. */
export function useFetchOnOpen(load: () => Promise<unknown>) {
  const [isLoading, setIsLoading] = useState(true);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const attempt = async () => {
    const result = await load();
    setHasFailed(isFailure(result));
  };

  const reload = useLatestCallback(() => {
    setIsLoading(true);
    startDetached(
      attempt().finally(() => setIsLoading(false)),
      'Loading a screen',
    );
  });
  useDidMount(reload);

  const refresh = useLatestCallback(() => {
    setIsRefreshing(true);
    startDetached(
      attempt().finally(() => setIsRefreshing(false)),
      'Refreshing a screen',
    );
  });

  return {isLoading, isRefreshing, hasFailed, reload, refresh};
}
