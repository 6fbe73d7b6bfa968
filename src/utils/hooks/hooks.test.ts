import {act, renderHook} from '@testing-library/react-native';

import {useDebounce} from './use_debounce';
import {useDelayedSearch} from './use_delayed_search';
import {useDidUpdate} from './use_did_update';
import {useOneAtATime} from './use_one_at_a_time';
import {usePreventDoubleTap} from './use_prevent_double_tap';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('usePreventDoubleTap stays shut when the first press causes a new drawing', () => {
  const presses: string[] = [];
  const {result, rerender} = renderHook((name: string) => usePreventDoubleTap(() => presses.push(name)), {
    initialProps: 'first',
  });
  result.current();
  rerender('second');
  result.current();
  jest.advanceTimersByTime(500);
  result.current();
  expect(presses).toEqual(['first', 'second']);
});

test('useDelayedSearch tells a failure from an empty answer, and asks again for the same term', async () => {
  const answers = [undefined, []];
  const {result} = renderHook(() => useDelayedSearch({term: 'plan', waitMs: 100, search: async () => answers.shift()}));
  await act(() => jest.advanceTimersByTimeAsync(100));
  expect(result.current).toMatchObject({isLoading: false, hasFailed: true});

  act(() => result.current.retry());
  expect(result.current).toMatchObject({isLoading: true, hasFailed: false});
  await act(() => jest.advanceTimersByTimeAsync(100));
  expect(result.current).toMatchObject({isLoading: false, hasFailed: false, result: []});
});

test('useOneAtATime drops calls while one runs, and opens again after a failure', async () => {
  jest.spyOn(console, 'error').mockImplementation();
  const action = jest.fn(() => new Promise((_, reject) => setTimeout(() => reject(new Error('refused')), 5000)));
  const {result} = renderHook(() => useOneAtATime(action));
  const [run] = result.current;

  act(() => [run(), run()].at(0));
  expect([action.mock.calls.length, result.current[1]]).toEqual([1, true]);
  await act(() => jest.advanceTimersByTimeAsync(5000));
  expect(result.current[1]).toBe(false);
  act(run);
  expect(action).toHaveBeenCalledTimes(2);
});

test.each([
  {name: 'a pause runs the last call', steps: [], saved: ['ab']},
  {name: 'flush runs it once', steps: ['flush', 'flush'], saved: ['ab']},
  {name: 'cancel drops it', steps: ['cancel', 'flush'], saved: []},
  {name: 'leaving drops it', steps: ['unmount'], saved: []},
  {name: 'a flush on leaving saves it', steps: ['unmount', 'flush'], saved: ['ab']},
] as const)('useDebounce: $name', ({steps, saved}) => {
  const save = jest.fn<void, [string]>();
  const {result, unmount} = renderHook(() => useDebounce(save, 100));
  const debounced = result.current;
  debounced('a');
  jest.advanceTimersByTime(99);
  debounced('ab');
  steps.forEach((step) => (step === 'unmount' ? unmount() : debounced[step]()));
  jest.advanceTimersByTime(100);
  expect(save.mock.calls.flat()).toEqual(saved);
});

test('useDidUpdate runs for changes only', () => {
  const effect = jest.fn();
  const {rerender} = renderHook((value: number) => useDidUpdate(() => effect(value), [value]), {initialProps: 1});
  [1, 2, 2].forEach(rerender);
  expect(effect.mock.calls).toEqual([[2]]);
});
