import {aFile, aPost} from '@test/fixtures';

import {
  getLastFetchedAtFromPosts,
  getNeededAtMentionedUsernames,
  hasSpecialMentions,
  postsInOrder,
  scheduledPostFromPost,
} from './raw_posts';

test('only unknown people need fetching, also those in attachments', () => {
  const posts = [
    aPost({message: '@KNOWN @New. @me @here a@mail'}),
    aPost({props: {attachments: [{pretext: '@pre', text: '@text @new'}]}}),
    aPost({props: {attachments: [{text: 7}]}}),
  ];
  expect([...getNeededAtMentionedUsernames(new Set(['known']), posts, 'me')]).toEqual(['new', 'pre', 'text']);
});

test('asking twice for special mentions gives the same answer', () => {
  expect(['hi @all', 'hi @all', 'hi @allen'].map(hasSpecialMentions)).toEqual([true, true, false]);
});

test('a page gives the posts that it lists and holds', () => {
  const [a, b, root] = ['a', 'b', 'root'].map((id) => aPost({id}));
  expect(postsInOrder({order: ['b', 'constructor', 'a'], posts: {a, b, root}})).toEqual([b, a]);
});

test('the newest change may be a deletion', () => {
  const posts = [aPost({create_at: 5, update_at: 7, delete_at: 9}), aPost({create_at: 8, update_at: 8})];
  expect([posts, []].map(getLastFetchedAtFromPosts)).toEqual([9, 0]);
});

test('a scheduled post does not tell where its files lie on this device', () => {
  const file = aFile({id: 'file', name: 'plan.txt'});
  const attached = {...file, clientId: 'c', localPath: '/data/user/0/plan.txt', uri: 'file:///data/user/0/plan.txt'};
  expect(scheduledPostFromPost({root_id: ''}, {scheduled_at: 1}, undefined, [attached]).metadata).toEqual({
    files: [file],
  });
});

test('a scheduled reply has no priority', () => {
  const schedule = (root_id: string) => scheduledPostFromPost({root_id}, {scheduled_at: 1}, {priority: 'urgent'});
  expect([schedule('').priority, schedule('root').priority]).toEqual([{priority: 'urgent'}, undefined]);
});
