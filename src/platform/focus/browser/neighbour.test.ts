import {type Direction, neighbourOf} from './neighbour';

const control = (name: string, left: number, top: number, width: number, height: number) => ({
  name,
  getBoundingClientRect: () => ({left, top, right: left + width, bottom: top + height}),
});

const channel = control('channel', 0, 100, 200, 40);
const older = control('older', 200, 0, 400, 90);
const newer = control('newer', 200, 90, 400, 60);
const refresh = control('refresh', 560, 150, 40, 24);
const composer = control('composer', 200, 180, 400, 30);
const toggle = control('toggle', 560, 224, 40, 20);
const setting = control('setting', 200, 258, 400, 48);

test.each<{from: typeof channel; direction: Direction; to?: string}>([
  {from: older, direction: 'down', to: 'newer'},
  {from: newer, direction: 'up', to: 'older'},
  {from: composer, direction: 'up', to: 'newer'},
  {from: composer, direction: 'down', to: 'toggle'},
  {from: channel, direction: 'right', to: 'newer'},
  {from: newer, direction: 'left', to: 'channel'},
  {from: channel, direction: 'down', to: undefined},
  {from: composer, direction: 'right', to: undefined},
])('$direction from $from.name leads to $to', ({from, direction, to}) => {
  expect(neighbourOf(from, direction, [setting, toggle, composer, refresh, channel, newer, older])?.name).toBe(to);
});
