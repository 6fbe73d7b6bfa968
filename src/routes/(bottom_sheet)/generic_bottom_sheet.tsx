import {useState} from 'react';

import {BottomSheet} from '@/components/bottom_sheet/bottom_sheet';
import {useSheetBottomRoom} from '@/components/bottom_sheet/sizes';
import {Screens} from '@/constants/screens';
import {BottomSheetStore, type SheetContent} from '@/managers/navigation/sheet';

const EMPTY_SHEET: SheetContent = {renderContent: () => null, snapPoints: [1, 100]};

export default function GenericBottomSheetRoute() {
  // The store is emptied while the sheet is still sliding away, and the browser's Forward opens one without content.
  const [content] = useState(() => BottomSheetStore.get() ?? EMPTY_SHEET);
  const room = useSheetBottomRoom();
  const snapPoints = content.snapPoints.map((point, index) =>
    index === 1 && typeof point === 'number' ? point + room : point,
  );
  return (
    <BottomSheet
      {...content}
      screen={Screens.GENERIC_BOTTOM_SHEET}
      snapPoints={snapPoints}
      contentStyle={content.enableDynamicSizing && {paddingBottom: room}}
    />
  );
}
