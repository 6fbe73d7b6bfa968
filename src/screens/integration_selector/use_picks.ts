import {useRef, useState} from 'react';

import {useBackNavigation} from '@/managers/navigation/back';
import {type SelectedItem, SettingsStore} from '@/managers/navigation/callbacks';
import {navigateBack} from '@/managers/navigation/navigate';
import {startDetached} from '@/utils/detached';

export type Choosing = {
  isMultiselect?: boolean;
  /** The ids or values that a multi-select starts with. */
  selected?: string | string[];
};

export type Picks = ReturnType<typeof usePicks>;

/** What is chosen so far. Of `selected`, only what is among the `known` items counts. */
export function usePicks({isMultiselect = false, selected = []}: Choosing, known: readonly SelectedItem[]) {
  const [keys, setKeys] = useState<ReadonlySet<string>>(new Set(isMultiselect ? [selected].flat() : []));
  // Keeps the pressed items, because the results of a search are gone with the next term.
  const [pressed, setPressed] = useState<SelectedItem[]>([]);
  const items = [...keys].flatMap((key) => [...pressed, ...known].find((item) => keyOf(item) === key) ?? []);
  const handBack = useHandBack();

  function toggle(item: SelectedItem) {
    const next = new Set(keys);
    if (!next.delete(keyOf(item))) {
      next.add(keyOf(item));
    }
    setKeys(next);
    setPressed([item, ...pressed]);
  }

  return {isMultiselect, keys, items, press: isMultiselect ? toggle : handBack, submit: () => handBack(items)};
}

export function keyOf(item: SelectedItem): string {
  return 'value' in item ? item.value : item.id;
}

export function nameOf(item: SelectedItem): string {
  if ('username' in item) {
    return item.username;
  }
  return 'display_name' in item ? item.display_name : item.text;
}

/** Calls the opener back only once, however often a row is pressed while the screen closes. */
function useHandBack() {
  const hasAnswered = useRef(false);
  // Read when this selector opens, because a link can open another one above it.
  const [answer] = useState(SettingsStore.getIntegrationsSelectCallback);
  useBackNavigation(() => {
    SettingsStore.removeIntegrationsSelectCallback();
    SettingsStore.removeIntegrationsDynamicOptionsCallback();
  });
  return (selection: SelectedItem | SelectedItem[]) => {
    if (!hasAnswered.current) {
      hasAnswered.current = true;
      answer?.(selection);
      startDetached(navigateBack(), 'Closing the selector');
    }
  };
}
