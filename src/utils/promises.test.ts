import {delay, settled, withMark, withTimeLimit} from './promises';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('withMark holds the mark during the work and takes it back after a failure', async () => {
  let marks = 0;
  const work = () => Promise.reject(new Error(`${marks} mark`));
  await expect(
    withMark(
      () => marks++,
      () => marks--,
      work,
    ),
  ).rejects.toThrow('1 mark');
  expect(marks).toBe(0);
});

test('withTimeLimit leaves no timer behind, and rejects what takes too long', async () => {
  await expect(withTimeLimit(Promise.resolve('quick'), 100)).resolves.toBe('quick');
  expect(jest.getTimerCount()).toBe(0);

  const slow = withTimeLimit(delay(101), 100);
  jest.advanceTimersByTime(100);
  await expect(slow).rejects.toThrow('Timed out');
});

test('settled keeps the successes in the order given', async () => {
  const results = settled([delay(50).then(() => 'late'), Promise.reject(new Error('No')), Promise.resolve('early')]);
  await jest.runAllTimersAsync();
  expect(await results).toEqual(['late', 'early']);
});
