import {useState} from 'react';

import {type ActionResult} from '@/actions/frame';
import type {ScreenName} from '@/constants/screens';
import {useSaveOnLeave} from '@/managers/navigation/back';

/**
 * What a page shows that saves when it is left: the stored values, with the user's changes laid over them. Only
 * changes that differ are saved, so an untouched field never takes back what another device has set meanwhile.
 */
export function useSavedChoice<Choice extends object>(
  screen: ScreenName,
  stored: Choice,
  save: (changed: Partial<Choice>, choice: Choice) => Promise<ActionResult>,
) {
  const [changes, setChanges] = useState<Partial<Choice>>({});
  const choice = {...stored, ...changes};

  useSaveOnLeave(screen, async () => {
    const changed = {...changes};
    for (const field in changes) {
      if (changes[field] === stored[field]) {
        delete changed[field];
      }
    }
    return Object.keys(changed).length > 0 ? save(changed, choice) : {};
  });

  const change = (fields: Partial<Choice>) => setChanges((former) => ({...former, ...fields}));
  return [choice, change] as const;
}
