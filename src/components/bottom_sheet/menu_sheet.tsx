import {bottomSheet} from '@/managers/navigation/sheet';

import {SlideUpPanelItem, type SlideUpPanelItemProps} from '../slide_up_panel_item';
import {BottomSheetContent} from './content';
import {sheetHeight} from './sizes';

type Menu = {title?: string; rows: SlideUpPanelItemProps[]; testID?: string};

/** Opens a sheet that is as high as its rows. A row closes it by `dismissBottomSheet` or `afterSheet`. */
export function openMenuSheet({title, rows, testID}: Menu): void {
  bottomSheet(
    () => (
      <BottomSheetContent title={title} testID={testID}>
        {rows.map((row, index) => (
          <SlideUpPanelItem key={index} {...row} />
        ))}
      </BottomSheetContent>
    ),
    [1, sheetHeight({rows: rows.length, title})],
  );
}
