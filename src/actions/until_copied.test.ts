import {LONGEST_LAG_MS, refetchOnceCopied, untilGone} from './until_copied';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('untilGone deletes once what is there, also when the server answers with an empty body', async () => {
  const remove = jest.fn(async () => undefined);
  const removal = untilGone(remove);
  await jest.runAllTimersAsync();
  await removal;
  expect(remove).toHaveBeenCalledTimes(1);
});

test('many events of one thread make the app fetch it only once more', async () => {
  const fetched: string[] = [];
  ['first', 'first', 'second', 'first'].forEach((id) =>
    refetchOnceCopied('https://chat.example', id, async () => fetched.push(id)),
  );
  await jest.advanceTimersByTimeAsync(LONGEST_LAG_MS);
  expect(fetched.toSorted()).toEqual(['first', 'second']);
});
