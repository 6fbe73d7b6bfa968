import {IMAGE_MAX_HEIGHT} from '@/constants/images';
import {calculateDimensions, type Size} from '@/utils/images';

import type {QxImage} from '../model';

const QX_IMAGE_SIZE_CAPS: Record<NonNullable<QxImage['size']>, Partial<Size>> = {
  auto: {},
  xsmall: {width: 108, height: 64},
  small: {width: 204, height: 120},
  medium: {width: 320, height: 184},
  large: {width: 428, height: 240},
  stretch: {width: 500, height: 350},
};

const USUAL_SHAPE = 0.75;

/** The size in which an image block is drawn: an estimate as long as the picture's own size is unknown. */
export function computeQxBlocksImageLayout(block: QxImage, availableWidth: number, natural?: Size): Size {
  const caps = QX_IMAGE_SIZE_CAPS[block.size ?? 'stretch'];
  const width = Math.max(0, Math.min(block.max_width ?? caps.width ?? Infinity, availableWidth));
  const maxHeight = Math.max(0, block.max_height ?? caps.height ?? IMAGE_MAX_HEIGHT);
  return natural
    ? calculateDimensions(natural.height, natural.width, width, maxHeight)
    : {width, height: Math.min(maxHeight, Math.round(width * USUAL_SHAPE))};
}
