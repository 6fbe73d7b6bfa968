import {BottomSheetFooter, type BottomSheetFooterProps} from '@gorhom/bottom-sheet';
import type {ReactNode} from 'react';
import {View} from 'react-native';

/** By which the sheet's dialog counts its foot in: the library draws the one beside the other. */
export const SHEET_FOOT_ID = 'bottom_sheet.foot';

/** What a sheet's `footerComponent` draws. */
export function SheetFoot({children, ...props}: Omit<BottomSheetFooterProps, 'children'> & {children: ReactNode}) {
  return (
    <BottomSheetFooter {...props}>
      <View nativeID={SHEET_FOOT_ID}>{children}</View>
    </BottomSheetFooter>
  );
}
