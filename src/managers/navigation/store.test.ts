/*
 * Feeds hand-built navigation states into the shared store and checks what it derives from them:
 * the open screens, the focused name, the published changes and the end of each wait. A group is a
 * route with a stack of its own. The store is emptied before each test, since it outlives them.
 */
import type {NavigationState} from '@/platform/router';

import {NavigationStore} from './store';

type Route = NavigationState['routes'][number];

const stack = (...routes: (Route | string)[]): NavigationState => ({
  type: 'stack',
  routes: routes.map((route) => (typeof route === 'string' ? {name: route} : route)),
});
const group = (name: string, ...routes: (Route | string)[]): Route => ({name, state: stack(...routes)});
/**
 * Of several tabs the store reads only the selected one, here `channel_list` at index 1, so
 * `search` must not be listed.
 */
const home: Route = {
  name: '(home)',
  state: {type: 'tab', index: 1, routes: [{name: 'search'}, {name: 'channel_list'}]},
};

beforeEach(() => NavigationStore.reset());
afterEach(() => jest.useRealTimers());

test.each([
  {
    name: 'groups and the shown tab are listed, and an index as its group',
    state: stack(group('(authenticated)', home, 'channel'), group('(modals)', '(settings)/index')),
    screens: '(authenticated) (home) channel_list channel (modals) (settings)',
    focused: '(settings)',
  },
  {
    name: "a further server's sign-in is known by the focused name only",
    state: stack(group('(modals)', '(add-server)/server', '(add-server)/login')),
    screens: '(modals) (add',
    focused: 'login',
  },
  {
    name: 'a screen that is open twice is listed once',
    state: stack('thread', 'permalink', 'thread'),
    screens: 'thread permalink',
    focused: 'thread',
  },
])('$name', ({state, screens, focused}) => {
  NavigationStore.updateFromNavigationState(state);
  expect([NavigationStore.getScreensInStack().join(' '), NavigationStore.getFocusedScreen()]).toEqual([
    screens,
    focused,
  ]);
});

test('only real changes are published', () => {
  const heard: unknown[] = [];
  const following = NavigationStore.state$.subscribe(({screenStack}) => heard.push(screenStack));
  following.add(NavigationStore.currentScreen$.subscribe((screen) => heard.push(screen)));
  [stack('a', 'b'), stack('a', 'b'), undefined, stack('b')].forEach((state) =>
    NavigationStore.updateFromNavigationState(state),
  );
  following.unsubscribe();
  // Both streams give their present value on subscribing, hence `[]` and `undefined`. The last
  // state shortens the list but leaves "b" on top, so "b" is not sent again.
  expect(heard).toEqual([[], undefined, ['a', 'b'], 'b', ['b']]);
});

test('a wait ends with its condition, or else after a second', async () => {
  jest.useFakeTimers();
  const start = Date.now();
  const endOf = (wait: Promise<void>) => wait.then(() => Date.now() - start);
  // The first wait is over at once, as nothing is open. The third never sees `channel` on top,
  // because `thread` lies above it, and resolves at the limit.
  const ends = Promise.all([
    endOf(NavigationStore.waitUntilScreenIsRemoved('thread')),
    endOf(NavigationStore.waitUntilScreenHasLoaded('channel')),
    endOf(NavigationStore.waitUntilScreenIsTop('channel')),
  ]);
  await jest.advanceTimersByTimeAsync(300);
  NavigationStore.updateFromNavigationState(stack('channel', 'thread'));
  await jest.advanceTimersByTimeAsync(2000);
  expect(await ends).toEqual([0, 300, 1000]);
});
