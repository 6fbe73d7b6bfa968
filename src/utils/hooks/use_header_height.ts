import {useMemo} from 'react';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {
  DEFAULT_HEADER_HEIGHT,
  LARGE_HEADER_TITLE_HEIGHT,
  SUBTITLE_HEIGHT,
  TABLET_HEADER_HEIGHT,
} from '@/constants/view';
import {useIsTablet} from '@/platform/device';

/** How much higher a header is with its large title. */
const HEADER_OFFSET = LARGE_HEADER_TITLE_HEIGHT + SUBTITLE_HEIGHT;

export function useDefaultHeaderHeight(): number {
  const {top} = useSafeAreaInsets();
  return top + (useIsTablet() ? TABLET_HEADER_HEIGHT : DEFAULT_HEADER_HEIGHT);
}

export function useHeaderHeight(): {defaultHeight: number; largeHeight: number; headerOffset: number} {
  const defaultHeight = useDefaultHeaderHeight();
  return useMemo(
    () => ({defaultHeight, largeHeight: defaultHeight + HEADER_OFFSET, headerOffset: HEADER_OFFSET}),
    [defaultHeight],
  );
}
