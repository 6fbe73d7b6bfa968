import {useId, useState} from 'react';

import {type ListKey, useListKeys} from '@/platform/composer_input';

import type {Section, Suggestion} from './suggestion';
import type {TypedText} from './use_typed_text';

export function rowId(listId: string, section: Section, suggestion: Suggestion): string {
  return `${listId}-${section.key}-${encodeURIComponent(suggestion.key)}`;
}

/** The row that Enter takes. Arrows move the mark, and typing puts it back on the first row. */
export function useActiveRow(sections: Section[], text: TypedText) {
  const listId = useId();
  const rows = sections.flatMap((section) =>
    section.suggestions.map((row) => ({...row, id: rowId(listId, section, row)})),
  );
  const [moved, setMoved] = useState<{id: string; value: string}>();
  if (moved && moved.value !== text.value) {
    setMoved(undefined);
  }

  // After a space the word may be finished: Enter then belongs to the field, unless the user moves to a row.
  const isMidWord = /\S$/.test(text.open);
  const isComplete = rows.some((row) => row.isComplete);
  const active = rows.find(({id}) => id === moved?.id) ?? (isMidWord && !isComplete ? rows.at(0) : undefined);

  function move(step: 1 | -1) {
    const from = active ? rows.indexOf(active) : Math.min(-step, 0);
    setMoved({id: rows[(from + step + rows.length) % rows.length].id, value: text.value});
  }

  function onKey(key: ListKey): boolean {
    if (key === 'up' || key === 'down') {
      move(key === 'up' ? -1 : 1);
    } else if (key === 'escape') {
      text.dismiss();
    } else if (active || key === 'tab') {
      (active ?? rows[0]).take();
    } else {
      return false;
    }
    return true;
  }

  useListKeys(rows.length > 0 ? {listId, activeId: active?.id, onKey} : undefined);
  return {listId, activeId: active?.id};
}
