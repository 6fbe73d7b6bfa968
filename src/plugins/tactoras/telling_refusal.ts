import {tellingFailure} from '@/managers/snack_bar';
import {startDetached} from '@/utils/detached';

import {fetchTactoraRun} from './run_actions';

/** For a change that the user asked for. */
export function tellingRefusal<Result extends object>(
  serverUrl: string,
  runId: string,
  change: Promise<Result>,
): Promise<Result> {
  return tellingFailure(catchingUp(serverUrl, runId, change));
}

/** The server may refuse a change for what this device has not heard of yet, so the run is then fetched anew. */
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
