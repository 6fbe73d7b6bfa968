import {Fragment} from 'react';

import {MENU_DIVIDER_HEIGHT, MenuDivider} from '@/components/menu/menu_divider';
import {SlideUpPanelItem, type SlideUpPanelItemProps} from '@/components/menu/slide_up_panel_item';
import {bottomSheet} from '@/managers/navigation/sheet';

import {BottomSheetContent} from './content';
import {sheetHeight} from './sizes';

export type MenuSheetRow = SlideUpPanelItemProps & {startsGroup?: boolean};

type Menu = {title?: string; rows: MenuSheetRow[]; testID?: string};

/** Opens a sheet that is as high as its rows. A row closes it by `dismissBottomSheet` or `afterSheet`. */
export function openMenuSheet({title, rows, testID}: Menu): void {
  const extra = MENU_DIVIDER_HEIGHT * rows.filter((row) => row.startsGroup).length;
  bottomSheet(
    () => (
      <BottomSheetContent title={title} testID={testID}>
        {rows.map(({startsGroup, ...row}, index) => (
          <Fragment key={index}>
            {startsGroup && <MenuDivider />}
            <SlideUpPanelItem {...row} />
          </Fragment>
        ))}
      </BottomSheetContent>
    ),
    [1, sheetHeight({rows: rows.length, title, extra})],
  );
}
