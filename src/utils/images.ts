import {Dimensions} from 'react-native';

import {
  IMAGE_MAX_HEIGHT,
  IMAGE_MIN_DIMENSION,
  MAX_GIF_SIZE,
  VIEWPORT_IMAGE_OFFSET,
  VIEWPORT_IMAGE_REPLY_OFFSET,
} from '@/constants/images';
import {TABLET_SIDEBAR_WIDTH} from '@/constants/view';

export type Size = {height: number; width: number};

/** The width for a picture in a message. It depends on the window's smaller side, so that turning changes nothing. */
export function getViewPortWidth(isReply: boolean, isTablet = false): number {
  const {width, height} = Dimensions.get('window');
  return (
    Math.min(width, height) -
    VIEWPORT_IMAGE_OFFSET -
    (isTablet ? TABLET_SIDEBAR_WIDTH : 0) -
    (isReply ? VIEWPORT_IMAGE_REPLY_OFFSET : 0)
  );
}

/** Fits a picture into a viewport and keeps its shape. With `matchViewPort` a small one grows until it fills it. */
export function calculateDimensions(
  height?: number,
  width?: number,
  viewPortWidth = 0,
  viewPortHeight = 0,
  {matchViewPort = false} = {},
): Size {
  'worklet';
  if (!height || !width) {
    return {height: 0, width: 0};
  }
  const withWidth = (wanted: number) => ({height: (wanted * height) / width, width: wanted});
  const withHeight = (wanted: number) => ({height: wanted, width: (wanted * width) / height});

  if (matchViewPort && width < viewPortWidth && height < viewPortHeight) {
    const fullWidth = withWidth(viewPortWidth);
    return fullWidth.height > viewPortHeight ? withHeight(viewPortHeight) : fullWidth;
  }

  const fitted = withWidth(width >= viewPortWidth ? viewPortWidth : Math.max(width, IMAGE_MIN_DIMENSION));
  const maxHeight = viewPortHeight || IMAGE_MAX_HEIGHT;
  if (fitted.height > maxHeight) {
    return withHeight(maxHeight);
  }
  const lowest = withHeight(IMAGE_MIN_DIMENSION);
  return fitted.height < IMAGE_MIN_DIMENSION && lowest.width <= viewPortWidth ? lowest : fitted;
}

/** Whether the frames of a GIF together hold too many pixels to be played in a message. */
export function isGifTooLarge(image?: Partial<Size> & {format?: string; frame_count?: number}): boolean {
  if (image?.format !== 'gif') {
    return false;
  }
  return (image.width ?? 0) * (image.height ?? 0) * (image.frame_count || 1) > MAX_GIF_SIZE;
}
