import {useState} from 'react';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {BottomSheet} from '@/components/bottom_sheet/bottom_sheet';
import {Screens} from '@/constants';
import {NOT_EDGE_TO_EDGE_BOTTOM_SHEET_MARGIN} from '@/constants/view';
import {BottomSheetStore} from '@/managers/navigation/sheet';
import {device} from '@/platform/device';

const EMPTY_SHEET = {renderContent: () => null, snapPoints: [1, 100]};

export default function GenericBottomSheetRoute() {
  // The store is emptied while the sheet is still sliding away, and the browser's Forward opens one without content.
  const [content] = useState(() => BottomSheetStore.get() ?? EMPTY_SHEET);
  const {bottom} = useSafeAreaInsets();
  const room = device.isEdgeToEdge ? bottom : NOT_EDGE_TO_EDGE_BOTTOM_SHEET_MARGIN;
  const snapPoints = content.snapPoints.map((point, index) =>
    index === 1 && typeof point === 'number' ? point + room : point,
  );
  return <BottomSheet {...content} screen={Screens.GENERIC_BOTTOM_SHEET} snapPoints={snapPoints} />;
}
