import {useState} from 'react';
import type {LayoutRectangle} from 'react-native';
import {makeMutable, withTiming} from 'react-native-reanimated';

import type {Size} from '@/utils/images';

import type {Zoom} from './geometry';

export const TIMING = {
  duration: 250,
  // A busy browser may date the first frame before the start. For a negative time, the curve would swing far out.
  easing: (time: number) => {
    'worklet';
    return 1 - (1 - Math.max(0, time)) ** 3;
  },
};

/** All that moves in the viewer. Only the current page can be zoomed, so one zoom serves all. */
export type Motion = ReturnType<typeof makeMotion>;

export function useMotion(initialIndex: number): Motion {
  return useState(() => makeMotion(initialIndex))[0];
}

function makeMotion(initialIndex: number) {
  return {
    /** 0 while the picture lies on its thumbnail, 1 when the viewer is open. */
    openness: makeMutable(0),
    thumbnail: makeMutable<LayoutRectangle | undefined>(undefined),
    /** Counted in pages, so that it stays right when the window changes its size. */
    position: makeMutable(initialIndex),
    /** How far the pages are pulled up or down to close the viewer. */
    pull: makeMutable(0),
    /** The current picture's size at scale 1. */
    picture: makeMutable<Size>({width: 0, height: 0}),
    scale: makeMutable(1),
    x: makeMutable(0),
    y: makeMutable(0),
  };
}

export function zoomOf({scale, x, y}: Motion): Zoom {
  'worklet';
  return {scale: scale.get(), x: x.get(), y: y.get()};
}

export function setZoom({scale, x, y}: Motion, zoom: Zoom): void {
  'worklet';
  scale.set(zoom.scale);
  x.set(zoom.x);
  y.set(zoom.y);
}

export function animateZoom(motion: Motion, {scale, x, y}: Zoom): void {
  'worklet';
  setZoom(motion, {scale: withTiming(scale, TIMING), x: withTiming(x, TIMING), y: withTiming(y, TIMING)});
}
