import {useEffect, useState} from 'react';

import {newestRun, type NewestRun} from '@/utils/newest_run';

/** Like `newestRun`, but no run counts as the newest once the view is gone. */
export function useNewestRun(): NewestRun {
  const [run] = useState(newestRun);
  useEffect(() => () => run.cancel(), [run]);
  return run;
}
