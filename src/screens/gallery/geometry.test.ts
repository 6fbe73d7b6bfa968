import {AT_REST, directionOf, settled, zoomAbout} from './geometry';

const WINDOW = {width: 400, height: 800};
const WIDE = {width: 400, height: 200};
const TALL = {width: 200, height: 800};

test.each([
  {name: 'the centre stays centred', picture: TALL, at: {x: 200, y: 400}, scale: 2, x: 0, y: 0},
  {name: 'a point stays under the finger', picture: TALL, at: {x: 180, y: 300}, scale: 4, x: 60, y: 300},
  {name: 'a picture lower than the window stays centred', picture: WIDE, at: {x: 0, y: 300}, scale: 2, x: 200, y: 0},
  {name: 'no edge comes into the window', picture: TALL, at: {x: 0, y: 800}, scale: 3, x: 100, y: -800},
])('zooming in: $name', ({picture, at, scale, x, y}) => {
  const zoom = settled(zoomAbout(AT_REST, scale, at, WINDOW), picture, WINDOW);
  expect(zoom).toEqual({scale, x: expect.closeTo(x), y: expect.closeTo(y)});
});

test.each([
  {name: 'too small comes to rest', zoom: {scale: 0.8, x: 30, y: 30}, after: AT_REST},
  {name: 'too large keeps its middle', zoom: {scale: 5, x: 100, y: -500}, after: {scale: 4, x: 80, y: -400}},
])('a pinch that ends $name', ({zoom, after}) => {
  expect(settled(zoom, TALL, WINDOW)).toEqual(after);
});

test.each([
  {name: 'short and slow', translation: 60, velocity: 0, direction: 0},
  {name: 'long', translation: -120, velocity: 0, direction: -1},
  {name: 'short but fast', translation: 30, velocity: 900, direction: 1},
  {name: 'thrown back', translation: 150, velocity: -3000, direction: 0},
])('a drag that is $name leads in the direction $direction', ({translation, velocity, direction}) => {
  expect(directionOf(translation, velocity, 100)).toBe(direction);
});
