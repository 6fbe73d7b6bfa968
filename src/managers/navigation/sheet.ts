import type {BottomSheetFooterProps} from '@gorhom/bottom-sheet';
import type {FC, ReactNode} from 'react';
import {filter, firstValueFrom} from 'rxjs';

import {Events} from '@/constants/events';
import {type ScreenName, Screens} from '@/constants/screens';
import {events} from '@/platform/events';
import {type PressedPlace, pressedPlace} from '@/platform/sheets';
import {createHandover} from '@/utils/handover';
import {delay} from '@/utils/promises';

import {navigateToScreen, TRANSITION_MS} from './navigate';
import {NavigationStore} from './store';

/** First 1 for the closed sheet, then its open heights, as points or as texts like "50%". */
export type SnapPoints = (number | string)[];

export type SheetContent = {
  renderContent: () => ReactNode;
  snapPoints: SnapPoints;
  footerComponent?: FC<BottomSheetFooterProps>;
  /** The sheet is as high as its content. */
  enableDynamicSizing?: boolean;
  /** Where it opens as a panel, and opens again after an editor. */
  place?: PressedPlace;
};

/** What the generic sheet shows. */
export const BottomSheetStore = createHandover<SheetContent>();

/** Opens a sheet with any content. The room for the system's bottom bar is added to the height. */
export function bottomSheet(
  renderContent: SheetContent['renderContent'],
  snapPoints: SnapPoints,
  footerComponent?: SheetContent['footerComponent'],
): void {
  open({renderContent, snapPoints, footerComponent});
}

/** For texts of unknown height: the sheet is as high as its content, and grows with it. */
export function fittedBottomSheet(renderContent: SheetContent['renderContent']): void {
  open({renderContent, snapPoints: [1], enableDynamicSizing: true});
}

function open(content: SheetContent) {
  events.emit(Events.BLUR_AND_DISMISS_KEYBOARD);
  BottomSheetStore.set({place: pressedPlace(), ...content});
  navigateToScreen(Screens.GENERIC_BOTTOM_SHEET);
}

/** Resolves when the open sheet has closed, whichever route it belongs to. */
export async function dismissBottomSheet(): Promise<void> {
  if (!NavigationStore.isScreenInStack(Screens.BOTTOM_SHEET)) {
    return;
  }
  const content = BottomSheetStore.get();
  events.emit(Events.CLOSE_BOTTOM_SHEET);
  await NavigationStore.waitUntilScreenIsRemoved(Screens.BOTTOM_SHEET);
  BottomSheetStore.removeIf(content);
  await delay(TRANSITION_MS);
}

/** For what a row of a sheet opens. The sheet must have closed, or its going back would close the new screen instead. */
export async function afterSheet<T>(action: () => T | Promise<T>): Promise<T> {
  await dismissBottomSheet();
  return action();
}

/** Opens a screen from a sheet. The sheet returns when that screen closes, unless something else has opened in between. */
export async function openFromSheet(screen: ScreenName, openScreen: () => unknown): Promise<void> {
  const content = BottomSheetStore.get();
  await dismissBottomSheet();
  const beneath = NavigationStore.getVisibleScreen();
  await openScreen();
  await NavigationStore.waitUntilScreenHasLoaded(screen);
  await firstValueFrom(NavigationStore.state$.pipe(filter(({screenStack}) => !screenStack.includes(screen))));
  if (content && NavigationStore.getVisibleScreen() === beneath) {
    open(content);
  }
}
