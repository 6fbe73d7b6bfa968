import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {NOT_EDGE_TO_EDGE_BOTTOM_SHEET_MARGIN} from '@/constants/view';
import {device} from '@/platform/device';

export const SHEET_PADDING = 20;

/** The room at a sheet's foot. */
export function useSheetBottomRoom(): number {
  const {bottom} = useSafeAreaInsets();
  return (device.isEdgeToEdge && bottom) || NOT_EDGE_TO_EDGE_BOTTOM_SHEET_MARGIN;
}
