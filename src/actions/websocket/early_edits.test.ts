import {aPost} from '@test/fixtures';

import {forgetServer} from '@/utils/server_memory';

import {addEarlyEdit, getEarlyEdit} from './early_edits';

const SERVER = 'https://one.example';
const OTHER = 'https://other.example';

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  forgetServer(SERVER);
  jest.useRealTimers();
});

const edit = (time: number) => () =>
  addEarlyEdit(SERVER, aPost({id: 'p', edit_at: time, update_at: time, message: `at ${time}`}));
const wait = (ms: number) => () => jest.advanceTimersByTime(ms);

test.each([
  {name: 'an edit is remembered', steps: [edit(5), wait(29_999)], left: 'at 5'},
  {name: 'an edit is forgotten', steps: [edit(5), wait(30_000)], left: undefined},
  {name: 'a newer edit starts the time anew', steps: [edit(5), wait(20_000), edit(6), wait(20_000)], left: 'at 6'},
  {name: 'an older edit is ignored', steps: [edit(5), edit(4)], left: 'at 5'},
])('before a post is stored, $name', ({steps, left}) => {
  steps.forEach((step) => step());
  expect(getEarlyEdit(SERVER, 'p')?.message).toBe(left);
  expect(getEarlyEdit(OTHER, 'p')).toBeUndefined();
});
