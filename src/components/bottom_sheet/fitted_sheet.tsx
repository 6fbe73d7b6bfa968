import type {ReactNode, Ref} from 'react';

import type {ScreenName} from '@/constants/screens';

import {BottomSheet, type BottomSheetRef} from './bottom_sheet';
import {useSheetBottomRoom} from './sizes';

type Props = {screen: ScreenName; children: ReactNode; ref?: Ref<BottomSheetRef>; testID: string};

/** A sheet that is as high as its content, and follows when that grows. */
export function FittedSheet({screen, children, ref, testID}: Props) {
  return (
    <BottomSheet
      ref={ref}
      screen={screen}
      renderContent={() => children}
      snapPoints={[1]}
      enableDynamicSizing
      contentStyle={{paddingBottom: useSheetBottomRoom()}}
      testID={testID}
    />
  );
}
