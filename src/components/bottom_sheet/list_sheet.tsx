import type {ReactNode} from 'react';

import {bottomSheet} from '@/managers/navigation/sheet';

import {BottomSheetContent} from './content';
import {sheetHeight} from './sizes';

type Layout = {title: string; rows: number; rowHeight: number; testID?: string};

const ROWS_AT_FIRST = 5;

/** Opens a sheet on the first rows of a list. With more of them, it can be pulled higher. */
export function openListSheet(list: ReactNode, {title, rows, rowHeight, testID}: Layout): void {
  const height = sheetHeight({rows: Math.min(rows, ROWS_AT_FIRST), rowHeight, title});
  bottomSheet(
    () => (
      <BottomSheetContent title={title} testID={testID}>
        {list}
      </BottomSheetContent>
    ),
    rows > ROWS_AT_FIRST ? [1, height, '80%'] : [1, height],
  );
}
