import {NavigationStore} from '../navigation/store';
import {noteMessagesDrawn, whenOpened} from '../reading';
import {reopen} from './reopening';

const showing = (name: string) => ({type: 'stack', index: 0, routes: [{name, key: name}]});

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each([
  {end: 'the messages are drawn', happen: () => noteMessagesDrawn()},
  {end: 'the user has gone back', happen: () => NavigationStore.updateFromNavigationState(showing('channel_list'))},
  {end: 'nothing tells of them', happen: () => jest.advanceTimersByTime(10_000)},
])('other work waits until $end', async ({happen}) => {
  const work = jest.fn();
  NavigationStore.updateFromNavigationState(showing('channel'));
  await reopen(() => Promise.resolve());
  whenOpened().subscribe(work);
  await jest.advanceTimersByTimeAsync(3000);
  expect(work).not.toHaveBeenCalled();
  happen();
  await jest.advanceTimersByTimeAsync(0);
  expect(work).toHaveBeenCalledTimes(1);
});
