import type {BottomSheetFooterProps} from '@gorhom/bottom-sheet';
import type {FC, ReactNode} from 'react';

import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {events} from '@/platform/events';
import {screensSlide} from '@/platform/router';
import {oneSlot} from '@/utils/one_slot';
import {delay} from '@/utils/promises';

import {navigateToScreen, TRANSITION_MS} from './navigate';
import {NavigationStore} from './store';

/** The closed point, which is 1, then the open heights: points, or a text such as "50%". */
export type SnapPoints = (number | string)[];

export type SheetContent = {
  renderContent: () => ReactNode;
  snapPoints: SnapPoints;
  footerComponent?: FC<BottomSheetFooterProps>;
};

/** What the generic sheet shows. */
export const BottomSheetStore = oneSlot<SheetContent>();

/** Opens a sheet with any content. The room for the system's bottom bar is added to the height. */
export function bottomSheet(
  renderContent: SheetContent['renderContent'],
  snapPoints: SnapPoints,
  footerComponent?: SheetContent['footerComponent'],
): void {
  events.emit(Events.BLUR_AND_DISMISS_KEYBOARD);
  BottomSheetStore.set({renderContent, snapPoints, footerComponent});
  navigateToScreen(Screens.GENERIC_BOTTOM_SHEET);
}

/** Settles when the open sheet, of whatever route, has gone. */
export async function dismissBottomSheet(): Promise<void> {
  if (!NavigationStore.isScreenInStack(Screens.BOTTOM_SHEET)) {
    return;
  }
  const content = BottomSheetStore.get();
  events.emit(Events.CLOSE_BOTTOM_SHEET);
  await NavigationStore.waitUntilScreensIsRemoved(Screens.BOTTOM_SHEET);
  BottomSheetStore.removeIf(content);
  await delay(screensSlide ? TRANSITION_MS : 0);
}

/** What a sheet's row opens must wait for the sheet, whose going back would close it again. */
export async function afterSheet<T>(action: () => T | Promise<T>): Promise<T> {
  await dismissBottomSheet();
  return action();
}
