import type {PostProps} from '@/types/post';

import {getDateForDateLine, preparePostList, type PostListOptions} from './post_rows';

const NOON = Date.UTC(2025, 0, 10, 12);
const HOUR = 3_600_000;
const JOIN = 'system_join_channel';

type Fields = {createAt?: number; deleteAt?: number; userId?: string; type?: string; props?: PostProps};

/** Takes the posts oldest first, and names them 0, 1, 2 ... */
function prepare(oldestFirst: Fields[], options: PostListOptions = {}) {
  const ordinary = {createAt: NOON, deleteAt: 0, userId: 'ann', type: '', props: null, metadata: null};
  const posts = oldestFirst.map((fields, index) => ({id: String(index), ...ordinary, ...fields})).reverse();
  const me = {currentUserId: 'me', currentUsername: 'me', timezone: 'UTC', showJoinLeave: true};
  return preparePostList(posts, {...me, ...options}).reverse();
}

const unreadAfter = (lastViewedAt: number) => ({lastViewedAt, indicateNewMessages: true});
const forThreads = [{}, {type: 'burn_on_read', props: {expire_at: 1}}, {type: 'system_ephemeral_add_to_channel'}];

test.each<[string, Fields[], PostListOptions, string]>([
  ['no posts', [], {}, ''],
  ['a late post', [{}, {createAt: NOON + 11.5 * HOUR}], {}, 'date 0 1'],
  ['the same further east', [{}, {createAt: NOON + 11.5 * HOUR}], {timezone: 'Europe/Moscow'}, 'date 0 date 1'],
  ['an unknown zone', [{}, {}], {timezone: 'Nowhere'}, 'date 0 1'],
  [
    'unread posts',
    [{}, {createAt: NOON + 1}, {createAt: NOON + 2}],
    unreadAfter(NOON),
    'date 0 start-of-new-messages 1 2',
  ],
  [
    'own posts',
    [{userId: 'me'}, {userId: 'me', props: {from_webhook: 'true'}}],
    unreadAfter(1),
    'date 0 start-of-new-messages 1',
  ],
  ['a channel never viewed', [{}], unreadAfter(0), 'date 0'],
  ['a list without that line', [{}], {lastViewedAt: 1}, 'date 0'],
  ['what a channel hides', forThreads, {}, 'date 0'],
  ['and a thread shows', forThreads, {isThreadScreen: true}, 'date 0 thread-overview 1 2'],
  [
    'joins turned off',
    [{type: JOIN}, {type: JOIN, props: {username: 'me'}}],
    {showJoinLeave: false},
    'date user-activity-1',
  ],
  [
    'runs of joins',
    [{type: JOIN}, {type: JOIN}, {type: JOIN, deleteAt: 1}, {type: JOIN}, {type: JOIN, createAt: NOON + 24 * HOUR}],
    {},
    'date user-activity-1_0 2 user-activity-3 date user-activity-4',
  ],
])('rows from the top: %s', (_, posts, options, expected) => {
  const names = prepare(posts, options).map((row) => (row.type === 'post' ? row.value.currentPost.id : row.value));
  expect(names.join(' ').replace(/date-\d+/g, 'date')).toBe(expected);
});

test("a date line shows the user's day on the device's calendar", () => {
  const [line] = prepare([{createAt: NOON + 11.5 * HOUR}], {timezone: 'Europe/Moscow'});
  expect(line.type === 'date' && new Date(getDateForDateLine(line.value))).toEqual(new Date(2025, 0, 11, 2, 30));
});

test('posts know their neighbours, but the first reply is not grouped with the root', () => {
  const posts = prepare([{}, {}, {}], {isThreadScreen: true, savedPostIds: new Set(['1'])}).flatMap((row) =>
    row.type === 'post' ? [[row.value.previousPost?.id, row.value.isSaved, row.value.nextPost?.id]] : [],
  );
  expect(posts).toEqual([
    [undefined, false, '1'],
    [undefined, true, '2'],
    ['1', false, undefined],
  ]);
});

test('a combined row holds a hundred posts at most', () => {
  const rows = prepare(Array.from({length: 150}, () => ({type: JOIN})));
  expect(rows.flatMap((row) => (row.type === 'user-activity' ? row.value.split('_').length : []))).toEqual([50, 100]);
});
