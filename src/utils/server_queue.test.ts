import {serverQueue} from './server_queue';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

function aQueue() {
  const sent: string[] = [];
  const add = serverQueue({waitMs: 200, send: async (serverUrl, keys) => sent.push(`${serverUrl}: ${keys.join()}`)});
  return {add, sent};
}

test('sends each key once when the calls pause, and then starts anew', () => {
  const {add, sent} = aQueue();
  for (const key of ['b', 'a', 'b']) {
    add('one', key);
    jest.advanceTimersByTime(199);
  }
  expect(sent).toEqual([]);
  jest.advanceTimersByTime(1);
  add('one', 'c');
  jest.runAllTimers();
  expect(sent).toEqual(['one: b,a', 'one: c']);
});

test('a key of another server sends the waiting ones to their own at once', () => {
  const {add, sent} = aQueue();
  add('one', 'a');
  add('two', 'b');
  expect(sent).toEqual(['one: a']);
  jest.runAllTimers();
  expect(sent).toEqual(['one: a', 'two: b']);
});
