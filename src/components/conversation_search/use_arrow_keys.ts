import {useId, useState} from 'react';

import {type ListKey, useListKeys} from '@/platform/composer_input';
import {fieldsHearArrowKeys} from '@/platform/keyboard';

export function rowId(listId: string, row: {id: string}): string {
  return `${listId}-${row.id}`;
}

/**
 * The arrow keys of a field walk through the rows below it, and Enter chooses one. The mark keeps to its row while
 * others arrive, and goes back to the best one with each new term.
 */
export function useArrowKeys<Row extends {id: string}>(
  rows: readonly Row[],
  best: Row | undefined,
  term: string,
  choose: (row: Row) => void,
) {
  const listId = useId();
  const [mark, setMark] = useState<{term: string; id: string}>();
  const chosen = rows.find(({id}) => mark?.term === term && id === mark.id) ?? best;
  const index = Math.max(
    0,
    rows.findIndex(({id}) => id === chosen?.id),
  );
  const isMarked = fieldsHearArrowKeys && rows.length > 0;

  function onKey(key: ListKey): boolean {
    if (key !== 'up' && key !== 'down') {
      return false;
    }
    const step = key === 'up' ? -1 : 1;
    setMark({term, id: rows[(index + step + rows.length) % rows.length].id});
    return true;
  }

  useListKeys(isMarked ? {listId, activeId: rowId(listId, rows[index]), onKey} : undefined);
  return {
    listId,
    markedIndex: isMarked ? index : undefined,
    fieldProps: isMarked ? {onSubmitEditing: () => choose(rows[index])} : {},
  };
}
