import {risingPoints} from './sizes';

test.each([
  {room: 800, points: [1, 550, '80%']},
  {room: 400, points: [1, 319, '80%']},
])('a sheet can be pulled up from where it opens, in a window of $room', ({room, points}) => {
  expect(risingPoints([1, 550, '80%'], room)).toEqual(points);
});
