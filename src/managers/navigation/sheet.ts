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

export type SheetContent = {
  renderContent: () => ReactNode;
  footerComponent?: FC<BottomSheetFooterProps>;
  /**
   * The sheet is as high as its content or as its `SheetList`, follows when that grows, and scrolls where the window is
   * lower. If not given, it covers half of the window, and can be pulled up.
   */
  fits?: 'content' | 'list';
  /** What was pressed. The sheet opens beside it as a panel, also when it returns after an editor. */
  place?: PressedPlace;
};

/** What the generic sheet shows. */
export const BottomSheetStore = createHandover<SheetContent>();

/** Opens a sheet with any content. Its foot can always be reached, also while a long content scrolls. */
export function bottomSheet(
  renderContent: SheetContent['renderContent'],
  footerComponent?: SheetContent['footerComponent'],
): void {
  openSheet({renderContent, footerComponent, fits: 'content'});
}

export function openSheet(content: SheetContent): void {
  events.emit(Events.BLUR_AND_DISMISS_KEYBOARD);
  BottomSheetStore.set({place: pressedPlace(), ...content});
  navigateToScreen(Screens.GENERIC_BOTTOM_SHEET);
}

/** Resolves when the open sheet has closed, whichever route it belongs to. */
export async function dismissBottomSheet(): Promise<void> {
  if (!NavigationStore.isSheetOpen()) {
    return;
  }
  const content = BottomSheetStore.get();
  events.emit(Events.CLOSE_BOTTOM_SHEET);
  await NavigationStore.waitUntilSheetsAreClosed();
  BottomSheetStore.removeIf(content);
  await delay(TRANSITION_MS);
}

/** Closes the sheet before one of its rows opens a screen: closing it later would close that screen instead. */
export async function afterSheet<T>(action: () => T | Promise<T>): Promise<T> {
  await dismissBottomSheet();
  return action();
}

/** Opens a screen from a sheet. The sheet returns when the screen closes, unless something else has opened since. */
export async function openFromSheet(screen: ScreenName, openScreen: () => unknown): Promise<void> {
  const content = BottomSheetStore.get();
  await dismissBottomSheet();
  const beneath = NavigationStore.getPlace();
  await openScreen();
  await NavigationStore.waitUntilScreenHasLoaded(screen);
  await firstValueFrom(NavigationStore.state$.pipe(filter(({screenStack}) => !screenStack.includes(screen))));
  if (content && NavigationStore.getPlace() === beneath) {
    openSheet(content);
  }
}
