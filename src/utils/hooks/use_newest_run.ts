import {useEffect, useState} from 'react';

import {newestRun, type NewestRun} from '@/utils/newest_run';

/** A `newestRun` in which no run is the newest once the view has gone. */
export function useNewestRun(): NewestRun {
  const [run] = useState(newestRun);
  useEffect(() => () => run.cancel(), [run]);
  return run;
}
