import {BottomSheetFlatList} from '@gorhom/bottom-sheet';
import type {ComponentProps} from 'react';

import {SHEET_PADDING, useSheetBottomRoom} from './sizes';
import {SheetTitle} from './title';

type Props<Row> = ComponentProps<typeof BottomSheetFlatList<Row>> & {title?: string};

/**
 * The whole content of a sheet that `fits` its `list`. It may have thousands of rows: only those in sight are drawn.
 */
export function SheetList<Row>({title, ...list}: Props<Row>) {
  return (
    <BottomSheetFlatList
      ListHeaderComponent={title ? <SheetTitle>{title}</SheetTitle> : undefined}
      contentContainerStyle={{padding: SHEET_PADDING, paddingBottom: useSheetBottomRoom()}}
      {...list}
    />
  );
}
