import {BottomSheetFooter, type BottomSheetFooterProps} from '@gorhom/bottom-sheet';
import type {ReactNode} from 'react';
import {View} from 'react-native';

/** The dialog refers to its foot by this id, because the library draws the foot outside the dialog. */
export const SHEET_FOOT_ID = 'bottom_sheet.foot';

/** What a sheet's `footerComponent` draws. */
export function SheetFoot({children, ...props}: Omit<BottomSheetFooterProps, 'children'> & {children: ReactNode}) {
  return (
    <BottomSheetFooter {...props}>
      <View nativeID={SHEET_FOOT_ID}>{children}</View>
    </BottomSheetFooter>
  );
}
