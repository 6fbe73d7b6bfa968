/*
 * Checks the marks and timestamps that the store keeps for each server: when they lapse, what
 * observers and listeners hear, and that one server's marks don't show at another. Time is faked,
 * so two minutes or an hour pass at once, for timers and `Date.now()` alike.
 */
import {listenTo} from '@test/listening';

import {Events} from '@/constants/events';

import {EphemeralStoreSingleton} from './ephemeral_store';
import {forgetServer} from './server_memory';

const SERVER = 'https://one.example';
const OTHER = 'https://other.example';

let store: EphemeralStoreSingleton;

beforeEach(() => {
  jest.useFakeTimers();
  // A new store for each test, so that no mark is carried over.
  store = new EphemeralStoreSingleton();
});
afterEach(() => jest.useRealTimers());

test('a post counts as just unsaved for two minutes from the last time, or until it is saved again', () => {
  const heard: boolean[] = [];
  store.observeRecentlyUnsavedSavedPost(SERVER, 'p').subscribe((value) => heard.push(value));
  store.addRecentlyUnsavedSavedPost(SERVER, 'p');
  jest.advanceTimersByTime(60_000);
  store.addRecentlyUnsavedSavedPost(SERVER, 'p');
  // The second call came at 60 s and restarted the two minutes, so the mark lasts until 180 s;
  // this stops 1 ms short.
  jest.advanceTimersByTime(119_999);
  expect([SERVER, OTHER].map((url) => store.isRecentlyUnsavedSavedPost(url, 'p'))).toEqual([true, false]);
  jest.advanceTimersByTime(1);
  store.addRecentlyUnsavedSavedPost(SERVER, 'p');
  store.clearRecentlyUnsavedSavedPost(SERVER, 'p');
  // Renewing a mark that is still set tells observers nothing, hence a single true before the
  // expiry.
  expect(heard).toEqual([false, true, false, true, false]);
});

test('the first of two fetches to end clears the loading mark, and each is announced', () => {
  const heard: boolean[] = [];
  listenTo(Events.LOADING_CHANNEL_POSTS, ({value}) => heard.push(value));
  store.addLoadingMessagesForChannel(SERVER, 'c');
  store.addLoadingMessagesForChannel(SERVER, 'c');
  expect([SERVER, OTHER].map((url) => store.isLoadingMessagesForChannel(url, 'c'))).toEqual([true, false]);
  store.stopLoadingMessagesForChannel(SERVER, 'c');
  // Marks are a set, not a counter, so one stop undoes both starts, while listeners get an event
  // for each call.
  expect([store.isLoadingMessagesForChannel(SERVER, 'c'), heard]).toEqual([false, [true, true, false]]);
});

test('the classification banner is fetched again after an hour, or after a new sign-in', () => {
  const shouldFetchAfter = (ms: number) => {
    store.setClassificationBannerFetched(SERVER);
    jest.advanceTimersByTime(ms);
    return store.shouldFetchClassificationBanner(SERVER);
  };
  // Each call stores a new fetch time, so the second wait starts from zero and leaves the banner 1
  // ms short of stale. The true expected below can thus come only from `forgetServer`.
  expect([3_600_000, 3_599_999].map(shouldFetchAfter)).toEqual([true, false]);
  store.setClassificationFieldSyncAttempted(SERVER, 'option');
  forgetServer(SERVER);
  expect(store.shouldFetchClassificationBanner(SERVER)).toBe(true);
  expect(store.getClassificationFieldSyncAttempted(SERVER, 'option')).toBe(false);
});
