import {act, renderHook} from '@testing-library/react-native';

import {createServerStore, createStore} from './store';

test('a view follows a store', () => {
  const store = createStore({count: 1});
  const {result} = renderHook(store.useValue);
  act(() => store.set({count: 2}));
  expect(result.current).toEqual({count: 2});
});

test('removing a server resets its stores only, and their observers go on hearing', () => {
  const stores = createServerStore(0);
  const heard: number[] = [];
  stores
    .of('https://host', 'channel')
    .observe()
    .subscribe((value) => heard.push(value));
  stores.of('https://host', 'channel').set(1);
  stores.of('https://host:8065', 'channel').set(7);

  stores.removeServer('https://host');
  stores.of('https://host', 'channel').set(2);

  expect(heard).toEqual([0, 1, 0, 2]);
  expect(stores.of('https://host:8065', 'channel').get()).toBe(7);
});
