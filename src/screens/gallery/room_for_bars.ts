import {StyleSheet} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {GALLERY_FOOTER_HEIGHT} from '@/constants/gallery';
import {useIsTablet} from '@/platform/device';
import {useDefaultHeaderHeight} from '@/utils/hooks/use_header_height';

/**
 * What a picture leaves free above and below itself, so that no bar covers it. It is the same on both sides, since a
 * picture is zoomed about the window's centre. On a phone, which has less room, the picture may lie beneath the bars.
 */
export function useRoomForBars(hasBars: boolean): number {
  const footerHeight = useSafeAreaInsets().bottom + GALLERY_FOOTER_HEIGHT;
  const headerHeight = useDefaultHeaderHeight();
  return useIsTablet() && hasBars ? Math.max(headerHeight, footerHeight) : 0;
}

export function useVideoPlace(hasBars: boolean) {
  const room = useRoomForBars(hasBars);
  return [StyleSheet.absoluteFill, {top: room, bottom: room}];
}
