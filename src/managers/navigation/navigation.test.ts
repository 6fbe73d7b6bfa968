import {act, renderHook} from '@testing-library/react-native';

import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {events} from '@/platform/events';
import {testDevice} from '@/platform/testing';
import {getIntlShape} from '@/utils/intl';

import {useAndroidHardwareBackHandler, useBackNavigation, useClose} from './back';
import {getCallback, setCallback, useCallbackScreen} from './callbacks';
import {alertTeamAddError} from './membership_alerts';
import {navigateToScreen, showInHome, updateParams} from './navigate';
import {propsToParams, usePropsFromParams} from './params';
import {connectRouter} from './root';
import {afterSheet, bottomSheet, BottomSheetStore} from './sheet';
import {NavigationStore} from './store';

const {router, backButton} = testDevice;
const moves = () => router.moves().map(({kind, pathname = ''}) => `${kind} ${pathname}`.trim());

beforeAll(() => connectRouter(router.port));

beforeEach(() => {
  jest.useFakeTimers();
  testDevice.reset();
  NavigationStore.reset();
});

async function timeTaken(work: Promise<unknown>) {
  const start = Date.now();
  const taken = work.then(() => Date.now() - start);
  await jest.advanceTimersByTimeAsync(5000);
  return taken;
}

test('a screen opens by its own path, and in a sign-in modal by the one there', () => {
  navigateToScreen('generic_bottom_sheet');
  navigateToScreen('server', {isModal: true}, {replace: true});
  expect(moves()).toEqual(['push /(bottom_sheet)/generic_bottom_sheet', 'replace /(modals)/(add-server)/server']);
});

// Only the compiler reads these: it reports the line that it would let through.
export const refused = [
  // @ts-expect-error A screen needs its props,
  () => navigateToScreen('permalink'),
  // @ts-expect-error all of them,
  () => navigateToScreen('code', {code: '', title: ''}),
  // @ts-expect-error under their names,
  () => navigateToScreen('permalink', {postId: '', team: ''}),
  // @ts-expect-error and none where it takes none.
  () => navigateToScreen('table', {title: ''}),
  // @ts-expect-error Whichever of two opens has what it needs.
  (screen: 'table' | 'permalink') => navigateToScreen(screen),
  // @ts-expect-error A route says whose props it reads.
  () => usePropsFromParams().postId,
];

describe('props', () => {
  const props = {
    channelId: 'c1',
    count: 2,
    flags: [true],
    title: '2024',
    password: 'hunter2',
    form: {text: '20%25 "a"'},
  };

  test('arrive with their types, and only ids, numbers and flags stand in the address', () => {
    const params = propsToParams({...props, onDone() {}});
    router.setParams({...params, plain: 'no JSON', stale: '~of-an-earlier-run'});
    expect(renderHook(usePropsFromParams).result.current).toEqual({...props, plain: 'no JSON'});
    expect(Object.values(params).filter((param) => !param.startsWith('~'))).toEqual(['"c1"', '2']);
  });

  test('stay the same objects while others change or are cleared', () => {
    const selector = {title: '2024', options: [{text: '20%25 "a"'}], selected: ['a'], isMultiselect: false};
    router.setParams(propsToParams({...selector, dataSource: 'users'}));
    const {result} = renderHook(usePropsFromParams<'integration_selector'>);
    const {options, selected} = result.current;
    act(() => updateParams<'integration_selector'>({isMultiselect: true, dataSource: undefined, selected: ['a']}));
    expect(result.current).toEqual({...selector, isMultiselect: true, dataSource: undefined});
    expect(result.current.options).toBe(options);
    expect(result.current.selected).toBe(selected);
  });
});

describe('showInHome', () => {
  const toList = 'dismissTo /(authenticated)/(home)/channel_list';

  test.each([
    {stack: ['(home)'], expected: [toList, 'push /(authenticated)/channel'], ms: 0},
    {stack: ['(home)', 'thread'], expected: [toList, 'push /(authenticated)/channel'], ms: 250},
    {stack: ['(home)', 'channel', 'thread'], expected: ['dismissTo /(authenticated)/channel'], ms: 250},
  ])('on a phone leaves one channel open, from $stack', async ({stack, expected, ms}) => {
    router.setStack(...stack);
    expect(await timeTaken(showInHome('channel'))).toBe(ms);
    expect(moves()).toEqual(expected);
  });
});

describe('a view that closes itself after an answer', () => {
  const open = (name: string, key = name) =>
    router.setState({index: 1, routes: [{name: 'home'}, {name: groupOf(name), state: {routes: [{name, key}]}}]});
  const groupOf = (name: string) => (name === 'invite' ? '(modals)' : '(bottom_sheet)');

  test.each([
    {screen: 'invite', meanwhile: 'nothing else', next: () => {}, expected: ['back']},
    {screen: 'invite', meanwhile: 'the channel', next: () => router.setStack('channel'), expected: []},
    {screen: 'invite', meanwhile: 'another invitation', next: () => open('invite', 'second'), expected: []},
    {screen: 'post_options', meanwhile: 'nothing else', next: () => {}, expected: ['sheet']},
    {screen: 'post_options', meanwhile: 'another sheet', next: () => open('reactions'), expected: []},
  ])('$screen, when $meanwhile has opened, closes $expected', async ({screen, next, expected}) => {
    const closed: string[] = [];
    const sheet = events.on(Events.CLOSE_BOTTOM_SHEET, () => closed.push('sheet'));
    open(screen);
    const {result} = renderHook(useClose);
    act(next);
    const wasOpen = result.current();
    await jest.runAllTimersAsync();
    sheet.remove();
    expect([...closed, ...moves()]).toEqual(expected);
    expect(await wasOpen).toBe(expected.length > 0);
  });
});

test('what follows a sheet waits until the sheet has gone, and without one does not wait', async () => {
  bottomSheet(() => null);
  router.setStack('channel', '(bottom_sheet)');
  const closing = events.on(Events.CLOSE_BOTTOM_SHEET, () => setTimeout(() => router.setStack('channel'), 100));
  expect(await timeTaken(afterSheet(() => expect(BottomSheetStore.get()).toBeUndefined()))).toBe(350);
  closing.remove();
  expect(await timeTaken(afterSheet(() => {}))).toBe(0);
});

test.each([
  {way: 'two navigation calls', leave: () => [router.leave(), router.leave()], runs: ['latest']},
  {way: 'a new drawing of its layout, as at a change of server', leave: () => {}, runs: []},
])('a screen unmounted by $way has its clean-up run: $runs', ({leave, runs}) => {
  const ran: string[] = [];
  const screen = renderHook((name: string) => useBackNavigation(() => ran.push(name)), {initialProps: 'first'});
  screen.rerender('latest');
  leave();
  screen.unmount();
  jest.runAllTimers();
  expect(ran).toEqual(runs);
});

test('only the screen on top takes the back key, also if another of its name lies beneath', () => {
  const taken: string[] = [];
  const show = (...keys: string[]) =>
    act(() =>
      router.setState({
        type: 'stack',
        index: keys.length - 1,
        routes: keys.map((key) => ({key, name: key.replace(/\d/, '')})),
      }),
    );
  const pages = ['channel', 'thread1', 'thread2'];
  pages.forEach((key, index) => {
    show(...pages.slice(0, index + 1));
    const name = index > 0 ? Screens.THREAD : Screens.CHANNEL;
    renderHook(() => useAndroidHardwareBackHandler(name, () => taken.push(key)));
  });
  pages.forEach((_key, closed) => {
    show(...pages.slice(0, pages.length - closed));
    backButton.press();
  });
  show('channel_list');
  expect([...taken, backButton.press()]).toEqual(['thread2', 'thread1', 'channel', false]);
});

test('a screen keeps the callback that it was left, and does not clear away the next one', () => {
  const [own, next] = [jest.fn(), jest.fn()];
  setCallback('table', own);
  const screen = renderHook(() => useCallbackScreen('table'));
  setCallback('table', next);
  screen.rerender(undefined);
  router.leave();
  expect([screen.result.current, getCallback('table')]).toEqual([own, next]);
  expect(own).not.toHaveBeenCalled();
});

test.each([
  [{server_error_id: 'api.team.add_members.user_denied', message: 'Denied'}, /member of a linked group/],
  [{server_error_id: 'other', message: 'The team is full'}, /^The team is full$/],
  [new Error('Network request failed'), /error joining the team/],
])('a failed join with %j is told as %s', (error, text) => {
  alertTeamAddError(error, getIntlShape());
  expect(testDevice.alerts.current()?.message).toMatch(text);
});
