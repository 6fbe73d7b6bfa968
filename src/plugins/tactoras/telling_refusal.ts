import {tellingFailure} from '@/managers/snack_bar';
import {startDetached} from '@/utils/detached';

import {fetchTactoraRun} from './run_actions';

/** Tells the user when a change has failed. */
export function tellingRefusal<Result extends object>(
  serverUrl: string,
  runId: string,
  change: Promise<Result>,
): Promise<Result> {
  return tellingFailure(catchingUp(serverUrl, runId, change));
}

/** Fetches the run anew after a failure. The server may have refused the change because the stored run is outdated. */
export async function catchingUp<Result extends object>(
  serverUrl: string,
  runId: string,
  change: Promise<Result>,
): Promise<Result> {
  const result = await change;
  if ('error' in result) {
    startDetached(fetchTactoraRun(serverUrl, runId), 'Fetching a run that refused a change');
  }
  return result;
}
