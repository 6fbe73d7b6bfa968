import {aroundText} from './view';

export const GALLERY_FOOTER_HEIGHT = 32 + aroundText(40);

/** A pinch may go down to the least scale, and by `OVER_SCALE` beyond the largest, until the fingers lift. */
export const MIN_SCALE = 0.8;
export const MAX_SCALE = 4;
export const OVER_SCALE = 1;
export const DOUBLE_TAP_SCALE = 2.5;
