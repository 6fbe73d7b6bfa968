import type {ReactNode} from 'react';

import type {ScreenName} from '@/constants/screens';

import {BottomSheet} from './bottom_sheet';
import {useSheetBottomRoom} from './sizes';

/** A sheet that is as high as its content, and follows when that grows. */
export function FittedSheet({screen, children, testID}: {screen: ScreenName; children: ReactNode; testID: string}) {
  return (
    <BottomSheet
      screen={screen}
      renderContent={() => children}
      snapPoints={[1]}
      enableDynamicSizing
      contentStyle={{paddingBottom: useSheetBottomRoom()}}
      testID={testID}
    />
  );
}
