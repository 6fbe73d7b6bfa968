import {useState} from 'react';

import {BottomSheet} from '@/components/bottom_sheet/bottom_sheet';
import {Screens} from '@/constants/screens';
import {BottomSheetStore, type SheetContent} from '@/managers/navigation/sheet';

const EMPTY_SHEET: SheetContent = {renderContent: () => null, fits: 'content'};

export default function GenericBottomSheetRoute() {
  // The store is emptied while the sheet is still sliding away, and the browser's Forward opens one without content.
  const [content] = useState(() => BottomSheetStore.get() ?? EMPTY_SHEET);
  return <BottomSheet {...content} screen={Screens.GENERIC_BOTTOM_SHEET} />;
}
