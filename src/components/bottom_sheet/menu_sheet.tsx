import {Fragment} from 'react';

import {MenuDivider} from '@/components/menu/menu_divider';
import {SlideUpPanelItem, type SlideUpPanelItemProps} from '@/components/menu/slide_up_panel_item';
import {bottomSheet} from '@/managers/navigation/sheet';

import {BottomSheetContent} from './content';

export type MenuSheetRow = SlideUpPanelItemProps & {startsGroup?: boolean};

type Menu = {title?: string; rows: MenuSheetRow[]; testID?: string};

/** Opens a sheet of rows. A row closes it by `dismissBottomSheet` or `afterSheet`. */
export function openMenuSheet({title, rows, testID}: Menu): void {
  bottomSheet(() => (
    <BottomSheetContent title={title} testID={testID}>
      {rows.map(({startsGroup, ...row}, index) => (
        <Fragment key={index}>
          {startsGroup && <MenuDivider />}
          <SlideUpPanelItem {...row} />
        </Fragment>
      ))}
    </BottomSheetContent>
  ));
}
