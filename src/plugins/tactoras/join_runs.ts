import type {TactoraRunModel} from '@/database/models/tactora_run';
import type {RawTactoraRun} from '@/types/tactora';

import {type AnyRun, runFields} from './fields';

/**
 * Joins both lists, the newest run first, and takes the newer state of each. A stored run follows the server's events
 * only in some channels.
 */
export function joinRuns(fetched: readonly RawTactoraRun[], stored: readonly TactoraRunModel[]): AnyRun[] {
  const byId = new Map<string, AnyRun>(fetched.map((run) => [run.id, run]));
  stored.forEach((run) => {
    const other = fetched.find(({id}) => id === run.id);
    if (!other || run.updateAt >= other.update_at) {
      byId.set(run.id, run);
    }
  });
  return [...byId.values()].sort((a, b) => runFields(b).createAt - runFields(a).createAt);
}
