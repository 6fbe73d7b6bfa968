import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {
  aroundText,
  CURRENT_CALL_BAR_HEIGHT,
  ITEM_HEIGHT,
  NOT_EDGE_TO_EDGE_BOTTOM_SHEET_MARGIN,
  STATUS_BAR_HEIGHT,
} from '@/constants/view';
import type {SnapPoints} from '@/managers/navigation/sheet';
import {device} from '@/platform/device';

export const SHEET_PADDING = 20;

/** Makes a list in a sheet as wide as the sheet. Otherwise, it cuts off the highlight and the focus ring of its rows. */
export const WIDE_LIST = {
  style: {marginHorizontal: -SHEET_PADDING},
  contentContainerStyle: {paddingHorizontal: SHEET_PADDING},
} as const;

const TITLE_HEIGHT = aroundText(46);
const CALL_BAR_ROOM = CURRENT_CALL_BAR_HEIGHT + 16;

/** The height of a `BottomSheetButton`, without the room beneath it. */
export const BUTTON_HEIGHT = 45 + aroundText(24);

type Contents = {rows: number; rowHeight?: number; title?: string | boolean; extra?: number};

export function sheetHeight({rows, rowHeight = ITEM_HEIGHT, title, extra = 0}: Contents): number {
  return bottomSheetSnapPoint(rows, rowHeight) + (title ? TITLE_HEIGHT : 0) + extra;
}

export function bottomSheetSnapPoint(itemCount: number, itemHeight: number): number {
  return itemCount * itemHeight + STATUS_BAR_HEIGHT;
}

/**
 * Keeps the other points below the last one, which the content can exceed in a low window (a phone on its side). Those
 * that come near it become shares as well, since the bar of a call takes from the room.
 */
export function risingPoints(points: SnapPoints, room: number): SnapPoints {
  const last = points.at(-1);
  const share = typeof last === 'string' ? parseFloat(last) : Infinity;
  const safeHeight = ((room - CALL_BAR_ROOM) * share) / 100;
  return points.map((point) =>
    typeof point === 'number' && point > safeHeight ? `${Math.min((100 * point) / room, share - 1)}%` : point,
  );
}

/** The room at a sheet's foot. `bottomSheet` adds it to the height; a screen that draws its own sheet does so itself. */
export function useSheetBottomRoom(): number {
  const {bottom} = useSafeAreaInsets();
  return (device.isEdgeToEdge && bottom) || NOT_EDGE_TO_EDGE_BOTTOM_SHEET_MARGIN;
}
