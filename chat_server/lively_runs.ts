import type {RawUser} from '@/types/user';

import {setTaskState} from './state/run';
import type {ChatState} from './state/state';

/** Lets somebody begin or finish a task of a run. Returns false once they have done all that they can do. */
export function workOnRuns(state: ChatState, isPlayed: (user: RawUser) => boolean): boolean {
  const places = state.runs
    .all()
    .filter((run) => !run.end_at)
    .flatMap((run) => run.checklists.flatMap((checklist) => checklist.items.map((task) => ({run, checklist, task}))))
    .filter(({task}) => {
      const assignee = state.users.get(task.assignee_id ?? '');
      return assignee && isPlayed(assignee);
    });
  const begun = places.find(({task}) => task.state === 'in_progress');
  const next = begun ?? places.find(({task}) => !task.state && task.condition_action !== 'hidden');
  if (next) {
    setTaskState(state, next.run, next, begun ? 'closed' : 'in_progress');
  }
  return next !== undefined;
}
