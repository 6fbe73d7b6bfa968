import type {ReactNode} from 'react';

import {BottomSheet, type BottomSheetProps} from './bottom_sheet';

type Props = Omit<BottomSheetProps, 'renderContent' | 'fits'> & {children: ReactNode};

/** A sheet that is as high as its content. */
export function FittedSheet({children, ...props}: Props) {
  return <BottomSheet {...props} fits='content' renderContent={() => children} />;
}
