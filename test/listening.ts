import type {AppEvents} from '@/constants/events';
import {events} from '@/platform/events';
import type {Subscription} from '@/platform/types';

const subscriptions: Subscription[] = [];

afterEach(() => subscriptions.splice(0).forEach((subscription) => subscription.remove()));

/** Listens to one of the app's events until the test ends, and returns a mock that holds the calls. */
export function listenTo<N extends keyof AppEvents>(name: N, listener?: (...payload: AppEvents[N]) => unknown) {
  const mock = jest.fn(listener);
  subscriptions.push(events.on(name, mock));
  return mock;
}
