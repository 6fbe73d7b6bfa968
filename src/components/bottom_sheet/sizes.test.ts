import {risingPoints} from './sizes';

test.each([
  {room: 800, height: 550, opensAt: 550},
  {room: 640, height: 480, opensAt: '75%'},
  {room: 400, height: 550, opensAt: '79%'},
])('a sheet can be pulled up from where it opens, also below the bar of a call: $room', ({room, height, opensAt}) => {
  expect(risingPoints([1, height, '80%'], room)).toEqual([1, opensAt, '80%']);
});
