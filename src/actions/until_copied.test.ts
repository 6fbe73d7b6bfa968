import {untilGone} from './until_copied';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('untilGone deletes once what is there, also when the server answers with an empty body', async () => {
  const remove = jest.fn(async () => undefined);
  const removal = untilGone(remove);
  await jest.runAllTimersAsync();
  await removal;
  expect(remove).toHaveBeenCalledTimes(1);
});
