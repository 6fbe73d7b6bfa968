import {act, renderAsync, renderHook} from '@testing-library/react-native';
import {Suspense, use, useLayoutEffect} from 'react';
import {View} from 'react-native';
import {BehaviorSubject, Subject, throwError} from 'rxjs';

import {useObserved, useObservedAll, useRecord} from './hooks';
import {openLibrary} from './records/testing';

afterEach(() => jest.useRealTimers());

test('useObserved has a known value in its first drawing, and never one of earlier deps', () => {
  const sources = {known: new BehaviorSubject('old'), slow: new Subject<string>()};
  const drawn: Array<string | undefined> = [];
  const {rerender, unmount} = renderHook(
    (key: keyof typeof sources) => drawn.push(useObserved(() => sources[key], [key])),
    {
      initialProps: 'known',
    },
  );
  rerender('slow');
  act(() => sources.slow.next('new'));
  unmount();
  expect(drawn).toEqual(['old', undefined, 'new']);
  expect([sources.known.observed, sources.slow.observed]).toEqual([false, false]);
});

test('useObserved draws again only when what the view reads of the stream has changed', () => {
  const source = new BehaviorSubject([1]);
  const drawn: unknown[] = [];
  renderHook(() =>
    drawn.push(
      useObserved(
        () => source,
        [],
        (list) => list.length > 0,
      ),
    ),
  );
  act(() => source.next([1, 2]));
  act(() => source.next([]));
  expect(drawn).toEqual([true, false]);
});

test('useObserved stops listening for a drawing that never reached the screen, and only for that', async () => {
  jest.useFakeTimers();
  const [dropped, shown] = [new Subject(), new Subject()];
  const never = new Promise(() => {});
  function Waiting() {
    useObserved(() => dropped, []);
    use(never);
    return null;
  }
  renderHook(() => useObserved(() => shown, []));
  await renderAsync(
    <Suspense fallback={<View />}>
      <Waiting />
    </Suspense>,
  );
  expect(dropped.observed).toBe(true);
  jest.advanceTimersByTime(1000);
  expect([dropped.observed, shown.observed]).toEqual([false, true]);
});

test('useObserved follows its stream also after a first drawing that took long', () => {
  jest.useFakeTimers();
  const source = new BehaviorSubject('old');
  const {result} = renderHook(() => {
    useLayoutEffect(() => jest.advanceTimersByTime(5000), []);
    return useObserved(() => source, []);
  });
  act(() => source.next('new'));
  expect(result.current).toBe('new');
});

test('useObserved fails the view that would wait for ever, and leaves one alone that has a value', () => {
  const error = new Error('unreadable');
  const source = new Subject<string>();
  expect(() => renderHook(() => useObserved(() => throwError(() => error), []))).toThrow(error);
  const {result} = renderHook(() => useObserved(() => source, []));
  act(() => source.next('known'));
  act(() => source.error(error));
  expect(result.current).toBe('known');

  const late = new Subject<string>();
  renderHook(() => useObserved(() => late, []));
  expect(() => act(() => late.error(error))).toThrow(error);
});

test('useObservedAll waits for every source, and a missing row is a value', () => {
  const user = new Subject<undefined>();
  const {result} = renderHook(() => useObservedAll(() => ({count: new BehaviorSubject(1), user}), []));
  expect(result.current).toBeUndefined();
  act(() => user.next(undefined));
  expect(result.current).toStrictEqual({count: 1, user: undefined});
});

test('useRecord draws again although the record stays the same object', async () => {
  const {books, database} = await openLibrary();
  const book = books.prepareCreate((row) => (row.title = 'Ants'));
  await database.write([book]);
  const {result} = renderHook(() => [useRecord(book).title, useRecord({title: 'raw'}).title]);
  await act(() => book.update((row) => (row.title = 'Bees')));
  expect(result.current).toEqual(['Bees', 'raw']);
});
