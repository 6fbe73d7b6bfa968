import {testDevice} from '@/platform/testing';

import {beginChoice, openAnswer, showsWaiting} from './choice';
import {connectRouter} from './navigation/root';

/** A choice that waits for its server, on a profile above a channel. */
function chosen(options?: {isFromNotification: boolean}) {
  const connection = connectRouter(testDevice.router.port);
  testDevice.router.setStack('(home)', 'channel', 'user_profile');
  const open = jest.fn(() => Promise.resolve({}));
  let answer = (_answer: object) => {};
  const asked = new Promise<object>((resolve) => (answer = resolve));
  const outcome = openAnswer(() => asked, open, options);
  return {
    outcome,
    open,
    answer: async (given: object = {}) => {
      answer(given);
      await outcome;
      connection.remove();
    },
  };
}

test('what a server answers opens once, and until then the page shows that it works', async () => {
  jest.useFakeTimers();
  const {open, answer} = chosen();
  jest.advanceTimersByTime(1000);
  expect([showsWaiting.get(), open.mock.calls]).toEqual([true, []]);
  await answer({id: 'made'});
  expect([showsWaiting.get(), open.mock.calls]).toEqual([false, [[{id: 'made'}]]]);
});

test.each<[string, () => unknown]>([
  ['another choice', () => beginChoice()],
  [
    'another choice that waits',
    () =>
      openAnswer(
        () => Promise.resolve({}),
        () => Promise.resolve({}),
      ),
  ],
  ['the back key', () => testDevice.backButton.press()],
  ['a screen that closes', () => testDevice.router.setStack('(home)', 'channel')],
  ['a screen that opens', () => testDevice.router.setStack('(home)', 'channel', 'user_profile', 'find_channels')],
  ['a press into a field', () => testDevice.keyboard.setHeight(300)],
])('%s gives a waiting choice up for good', async (_name, leave) => {
  const {outcome, open, answer} = chosen();
  await leave();
  expect(await outcome).toEqual({});
  await answer({error: 'too late to tell'});
  expect(open).not.toHaveBeenCalled();
});

test('a keyboard that comes back together with the app leaves a pressed notification its answer', async () => {
  const {open, answer} = chosen({isFromNotification: true});
  testDevice.keyboard.setHeight(300);
  await answer();
  expect(open).toHaveBeenCalled();
});

test('a failure is told only to somebody who still waits, and opens nothing', async () => {
  const {outcome, open, answer} = chosen();
  await answer({error: 'refused'});
  expect(await outcome).toEqual({error: 'refused'});
  expect(open).not.toHaveBeenCalled();
});
