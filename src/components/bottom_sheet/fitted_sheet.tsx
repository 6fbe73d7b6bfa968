import type {ReactNode} from 'react';

import {BottomSheet, type BottomSheetProps} from './bottom_sheet';
import {useSheetBottomRoom} from './sizes';

type Props = Omit<BottomSheetProps, 'renderContent'> & {children: ReactNode};

/** A sheet that is as high as its content, follows when that grows, and scrolls where the window is lower. */
export function FittedSheet({children, ...props}: Props) {
  return (
    <BottomSheet
      {...props}
      renderContent={() => children}
      snapPoints={[1]}
      enableDynamicSizing
      contentStyle={{paddingBottom: useSheetBottomRoom()}}
    />
  );
}
