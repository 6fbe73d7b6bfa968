import {useState} from 'react';
import type {TextInputProps} from 'react-native';

import {fieldsHearArrowKeys} from '@/platform/keyboard';

const STEPS: Partial<Record<string, number>> = {ArrowDown: 1, ArrowUp: -1};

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
  const [mark, setMark] = useState<{term: string; id: string}>();
  const chosen = rows.find(({id}) => mark?.term === term && id === mark.id) ?? best;
  const index = Math.max(
    0,
    rows.findIndex(({id}) => id === chosen?.id),
  );
  if (!fieldsHearArrowKeys || rows.length === 0) {
    return {markedIndex: undefined, fieldProps: {}};
  }

  const fieldProps: Pick<TextInputProps, 'onKeyPress' | 'onSubmitEditing'> = {
    onKeyPress(event) {
      const step = STEPS[event.nativeEvent.key];
      if (step) {
        event.preventDefault();
        setMark({term, id: rows[(index + step + rows.length) % rows.length].id});
      }
    },
    onSubmitEditing: () => choose(rows[index]),
  };
  return {markedIndex: index, fieldProps};
}
