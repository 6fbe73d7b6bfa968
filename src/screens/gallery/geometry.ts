import {MAX_SCALE} from '@/constants/gallery';
import type {Size} from '@/utils/images';

export type Point = {x: number; y: number};

/** A picture is moved from the window's centre, then scaled about its own. */
export type Zoom = Point & {scale: number};

export const AT_REST: Zoom = {x: 0, y: 0, scale: 1};

/** A drag goes on by the distance that it would glide in this time. */
const GLIDE_SECONDS = 0.15;

export function clamp(value: number, lowerBound: number, upperBound: number): number {
  'worklet';
  return Math.min(Math.max(lowerBound, value), upperBound);
}

/** Scales the picture about the point `at`, which stays in its place. */
export function zoomAbout(zoom: Zoom, scale: number, at: Point, window: Size): Zoom {
  'worklet';
  const factor = scale / zoom.scale;
  const [x, y] = [at.x - window.width / 2, at.y - window.height / 2];
  return {scale, x: x - (x - zoom.x) * factor, y: y - (y - zoom.y) * factor};
}

/** How far the picture can move to either side before its edge comes into the window. */
export function leewayOf(scale: number, picture: Size, window: Size): Point {
  'worklet';
  return {
    x: Math.max(0, (picture.width * scale - window.width) / 2),
    y: Math.max(0, (picture.height * scale - window.height) / 2),
  };
}

/** The nearest zoom in which the picture may stay. */
export function settled(zoom: Zoom, picture: Size, window: Size): Zoom {
  'worklet';
  const scale = clamp(zoom.scale, 1, MAX_SCALE);
  const factor = scale / zoom.scale;
  const {x, y} = leewayOf(scale, picture, window);
  return {scale, x: clamp(zoom.x * factor, -x, x), y: clamp(zoom.y * factor, -y, y)};
}

/** -1, 0 or 1: the side to which a drag has gone beyond that distance, or is fast enough to. */
export function directionOf(translation: number, velocity: number, distance: number): number {
  'worklet';
  const end = translation + velocity * GLIDE_SECONDS;
  return Math.abs(end) > distance && end * translation > 0 ? Math.sign(end) : 0;
}
