import type {PostProps} from '@/types/post';

import {
  generateCombinedPost,
  getPostIdsForCombinedUserActivityPost,
  isUserActivityProp,
  shouldFilterJoinLeavePost,
} from './user_activity';

const [ADD, JOIN] = ['system_add_to_channel', 'system_join_channel'];

const activities: [type: string, userId: string, props: PostProps | null][] = [
  [ADD, 'ann', {addedUserId: 'bob', addedUsername: 'bobby'}],
  [ADD, 'ann', {addedUsername: 'cleo'}],
  [JOIN, 'dan', null],
  [ADD, 'eve', {addedUserId: 'bob'}],
  [JOIN, 'dan', null],
];
const combined = generateCombinedPost(
  'user-activity-0_1',
  activities.map(([type, userId, props], n) => ({
    id: `${n}`,
    channelId: 'c',
    createAt: 9 - n,
    message: '',
    type,
    userId,
    props,
  })),
);

test('a combined post has one sentence for each kind of activity and actor', () => {
  expect(combined.create_at).toBe(5);
  expect(isUserActivityProp(combined.props.user_activity)).toBe(true);
  expect(combined.props.user_activity).toEqual({
    allUserIds: ['bob', 'ann', 'dan', 'eve'],
    allUsernames: ['cleo'],
    messageData: [
      {postType: JOIN, userIds: ['dan']},
      {postType: ADD, actorId: 'ann', userIds: ['cleo', 'bob']},
      {postType: ADD, actorId: 'eve', userIds: ['bob']},
    ],
  });
});

test('with joins turned off, it shows to those whom one of its posts concerns', () => {
  expect(['cleo', 'zoe', ''].map((name) => shouldFilterJoinLeavePost(combined, false, name))).toEqual([
    false,
    true,
    true,
  ]);
});

test('only the key of a combined row gives post ids', () => {
  expect(getPostIdsForCombinedUserActivityPost(combined.id)).toEqual(['0', '1']);
  expect(() => getPostIdsForCombinedUserActivityPost('date-1')).toThrow('Invalid prefix');
});
