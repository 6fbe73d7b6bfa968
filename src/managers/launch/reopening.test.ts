import {beginReopening, endReopening, whenReopened} from './reopening';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each([
  {end: 'the messages are drawn', happen: endReopening},
  {end: 'it is plain that none will come', happen: () => jest.advanceTimersByTime(2000)},
])('other work waits until $end', ({happen}) => {
  const work = jest.fn();
  beginReopening();
  whenReopened().subscribe(work);
  expect(work).not.toHaveBeenCalled();
  happen();
  expect(work).toHaveBeenCalledTimes(1);
});
