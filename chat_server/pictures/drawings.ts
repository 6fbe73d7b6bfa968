/*
 * Paints pictures from formulas instead of image files. Each drawing hands paintPng a function
 * that gives the colour of one point, with x and y as fractions of the width and height and y
 * growing downwards. Shapes are tested from front to back, and the first that covers the point
 * decides.
 */
import {createHash} from 'node:crypto';

import {mix, paintPng} from './png';

const BACKGROUNDS = [0xa8d8ea, 0xffd3b6, 0xc7e9c0, 0xe0c3fc, 0xffe9a8, 0xf8c8dc, 0xb5ead7, 0xc7ceea];
const SKINS = [0xf6d5b8, 0xeec39a, 0xdfa878, 0xc68b59];
const HAIRS = [0x1f1b1a, 0x2e211b, 0x4a3020, 0x23262e];
const SHIRTS = [0x1c58d9, 0xd24b4e, 0x2f8f6b, 0x6b4fbb, 0xe08a1e, 0x33415c];

/** Draws a portrait. The name decides its colours and hair. */
export function drawAvatar(name: string): Buffer {
  // The same name gives the same bytes and so the same face. Bytes 0 to 3 choose the colours, 4
  // the hair length and 5 the parting.
  const dice = createHash('sha1').update(name).digest();
  const [background, skin, hair, shirt] = [BACKGROUNDS, SKINS, HAIRS, SHIRTS].map(
    (colours, index) => colours[dice[index] % colours.length],
  );
  const hairLength = 0.2 + (dice[4] % 3) * 0.04;
  const parting = 0.38 + (dice[5] % 4) * 0.08;
  return paintPng(128, 128, (x, y) => {
    const inside = (centreX: number, centreY: number, radiusX: number, radiusY = radiusX) =>
      ((x - centreX) / radiusX) ** 2 + ((y - centreY) / radiusY) ** 2 < 1;
    if (inside(0.5, 0.46, 0.19, 0.22)) {
      const isFringe = y < 0.3 + Math.abs(x - parting) * 0.35;
      const isEye = inside(0.425, 0.47, 0.02) || inside(0.575, 0.47, 0.02);
      // A crescent: the lower ellipse without the part that a wider, slightly higher one covers.
      const isSmile = inside(0.5, 0.555, 0.07, 0.05) && !inside(0.5, 0.53, 0.09, 0.05);
      return isFringe || isEye || isSmile ? hair : skin;
    }
    if (inside(0.5, 0.7, 0.08, 0.11)) {
      return mix(skin, 0, 0.1);
    }
    if (inside(0.5, 1.05, 0.38, 0.32)) {
      return shirt;
    }
    // The top of the hair stays at 0.18 for each length, and only the lower end moves: 0.2 reaches
    // down to 0.58, 0.28 to 0.74.
    return inside(0.5, 0.18 + hairLength, hairLength * 0.4 + 0.14, hairLength) ? hair : background;
  });
}

/** Mountains over a bay at sunset. */
export function drawLandscape(width: number, height: number): Buffer {
  const HORIZON = 0.66;
  const RIDGES = [0x3b2f63, 0x6b4a7d, 0xa8678a];
  const above = (x: number, y: number) => {
    // The nearest ridge comes first in the list, so it hides those behind it.
    const ridge = RIDGES.find((_, far) => {
      const peaks = Math.sin(x * (9 + far * 4) + far * 2) * 0.05 + Math.sin(x * 31 + far) * 0.012;
      return y > HORIZON - Math.abs(x - 0.58) * (0.26 + far * 0.14) - far * 0.03 + peaks;
    });
    // The ratio of width to height keeps the sun round in a wide picture.
    const isSun = ((x - 0.58) * (width / height)) ** 2 + (y - 0.44) ** 2 < 0.008;
    return ridge ?? (isSun ? 0xfff3c9 : mix(0x5b6cb5, 0xffb877, Math.min(y / 0.58, 1)));
  };
  // Water mirrors what is above the horizon: y 0.7 shows the colour at 0.62, shifted sideways in
  // waves and darkened.
  return paintPng(width, height, (x, y) =>
    y < HORIZON ? above(x, y) : mix(above(x + Math.sin(y * 190) * 0.006, 2 * HORIZON - y), 0x1d3461, 0.4),
  );
}

/** A five-pointed star on a transparent ground. */
export function drawStar(): Buffer {
  const POINT = (2 * Math.PI) / 5;
  return paintPng(64, 64, (x, y) => {
    // Folds the circle into half a point, 0 at a tip and 36 degrees at a notch, so one straight
    // edge serves for all ten. Adding 5.5 points keeps the value positive before the remainder.
    const angle = Math.abs(((Math.atan2(x - 0.5, 0.54 - y) + 5.5 * POINT) % POINT) - POINT / 2);
    const radius = Math.hypot(x - 0.5, y - 0.54);
    return radius * (Math.cos(angle) + 2.4 * Math.sin(angle)) < 0.52 ? mix(0xffd84d, 0xf59e0b, y) : undefined;
  });
}
