import {tellingFailure} from '@/managers/snack_bar';
import {startDetached} from '@/utils/detached';

import {fetchTactoraRun} from './run_actions';

/**
 * For a change that the user asked for. The server may refuse it for what this device has not heard of yet, so the run
 * is then fetched anew.
 */
export async function tellingRefusal<Action>(serverUrl: string, runId: string, action: Action) {
  const result = await tellingFailure(action);
  if (typeof result === 'object' && result && 'error' in result) {
    startDetached(fetchTactoraRun(serverUrl, runId), 'Fetching a run that refused a change');
  }
  return result;
}
