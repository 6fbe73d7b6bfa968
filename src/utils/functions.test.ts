import {debounce, preventDoubleTap} from './functions';

beforeEach(() => jest.useFakeTimers({now: 0}));
afterEach(() => jest.useRealTimers());

type Handler = (calledAt: number) => void;

test.each([
  {
    name: 'preventDoubleTap',
    wrap: (run: Handler) => preventDoubleTap(run),
    calls: [0, 100, 499, 501],
    runs: [
      [0, 0],
      [501, 501],
    ],
  },
  {name: 'debounce', wrap: (run: Handler) => debounce(run, 200), calls: [0, 100, 150], runs: [[150, 350]]},
])('$name lets the right calls through at the right time', ({wrap, calls, runs}) => {
  const seen: number[][] = [];
  const wrapped = wrap((calledAt) => seen.push([calledAt, Date.now()]));
  calls.forEach((time) => setTimeout(() => wrapped(time), time));
  jest.runAllTimers();
  expect(seen).toEqual(runs);
});

test('preventDoubleTap opens again after its handler threw', () => {
  const press = preventDoubleTap(() => {
    throw new Error('Broken');
  });
  expect(press).toThrow('Broken');
  jest.advanceTimersByTime(750);
  expect(press).toThrow('Broken');
});
