import {useState} from 'react';

import {createChangeable} from '@/actions/changeable';
import {type ActionResult} from '@/actions/frame';
import type {ScreenName} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {useSaveOnLeave} from '@/managers/navigation/back';

/** What each page has last sent to be saved. */
const saving = createChangeable<object>();

/** The stored values of a page with `useSavedChoice`, and over them those that are still being saved. */
export function useBeingSaved<Choice extends object>(screen: ScreenName, stored: Choice): Choice {
  return {...stored, ...saving.useLatest(useServerUrl(), screen, {})};
}

/**
 * What a page shows that saves when it is left: the stored values, with those over them that are still being saved, and
 * the user's changes. Only changes that differ are saved, so an untouched field never takes back what another device
 * has set meanwhile.
 */
export function useSavedChoice<Choice extends object>(
  screen: ScreenName,
  stored: Choice,
  save: (changed: Partial<Choice>, choice: Choice) => Promise<ActionResult>,
) {
  const serverUrl = useServerUrl();
  const [changes, setChanges] = useState<Partial<Choice>>({});
  const underWay = saving.useLatest(serverUrl, screen, {});
  const saved = {...stored, ...underWay};
  const choice = {...saved, ...changes};

  useSaveOnLeave(async () => {
    const changed = {...changes};
    for (const field in changes) {
      if (changes[field] === saved[field]) {
        delete changed[field];
      }
    }
    if (Object.keys(changed).length === 0) {
      return {};
    }
    const all = {...underWay, ...changed};
    return saving.change(serverUrl, screen, all, () => save(all, choice));
  });

  const change = (fields: Partial<Choice>) => setChanges((former) => ({...former, ...fields}));
  return [choice, change] as const;
}
