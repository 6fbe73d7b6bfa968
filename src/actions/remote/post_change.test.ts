import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {PostTypes} from '@/constants/post';
import {getMyChannel} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import {EphemeralStore} from '@/utils/ephemeral_store';

import {fetchPostById} from './post';
import {
  acknowledgePost,
  burnPostNow,
  deletePost,
  editPost,
  markPostAsUnread,
  revealBoRPost,
  togglePinPost,
  unacknowledgePost,
} from './post_change';

test.each([false, true])('togglePinPost turns a pin of %s, here and on the server', async (isPinned) => {
  const {serverUrl, database, server} = await signedInServer({posts: [aPost({is_pinned: isPinned})]});
  await togglePinPost(serverUrl, 'post');
  expect(server.state.posts.get('post')?.is_pinned).toBe(!isPinned);
  expect((await getPostById(database, 'post'))?.isPinned).toBe(!isPinned);
});

test('what the server refuses changes nothing here', async () => {
  const post = aPost({type: PostTypes.BURN_ON_READ});
  const {serverUrl, database, server} = await signedInServer({posts: [post]});
  const before = await (await getPostById(database, 'post'))?.toApi();
  server.answerWith(403);
  const results = await Promise.all([
    ...[togglePinPost, markPostAsUnread, revealBoRPost, acknowledgePost].map((change) => change(serverUrl, 'post')),
    editPost(serverUrl, 'post', 'changed', []),
    deletePost(serverUrl, post),
    burnPostNow(serverUrl, post),
  ]);
  results.forEach((result) => expect(result).toHaveProperty('error'));
  expect(await (await getPostById(database, 'post'))?.toApi()).toEqual(before);
  expect(EphemeralStore.isAcknowledgingPost('post')).toBe(false);
});

test('deleting a combined post deletes each of its members', async () => {
  const {serverUrl, database, server} = await signedInServer({posts: ['a', 'b', 'c'].map((id) => aPost({id}))});
  await deletePost(serverUrl, {id: 'user-activity-a_b', type: PostTypes.COMBINED_USER_ACTIVITY});
  expect(server.requests.sort()).toEqual(['DELETE /api/v4/posts/a', 'DELETE /api/v4/posts/b']);
  expect(await database.table('Post').fetchIds()).toEqual(['c']);
});

test('an edit changes text and files, and the channel’s files are counted again', async () => {
  const {serverUrl, database, server} = await signedInServer();
  ['kept', 'removed', 'added'].forEach((id) => server.addFile(`${id}.txt`, id, {id}));
  server.addPost(aPost({file_ids: ['kept', 'removed']}));
  await fetchPostById(serverUrl, 'post');

  await editPost(serverUrl, 'post', 'changed', ['kept', 'added']);
  const post = await getPostById(database, 'post');
  expect([post?.message, post?.editAt]).toEqual(['changed', server.state.posts.get('post')?.edit_at]);
  expect(await post?.files.fetchIds()).toEqual(['kept', 'added']);
  await server.waitForRequest('/channels/channel/stats');
});

test.each([
  {threads: 'disabled', messageCount: 3},
  {threads: 'always_on', messageCount: 2},
])('with collapsed threads $threads, $messageCount posts become unread', async ({threads, messageCount}) => {
  const posts = [{id: 'a'}, {id: 'b'}, {id: 'c', root_id: 'b'}, {id: 'd'}].map((post, place) =>
    aPost({...post, user_id: 'other', create_at: 1000 * (place + 1)}),
  );
  const {serverUrl, database} = await signedInServer({posts, config: {CollapsedThreads: threads}});
  await markPostAsUnread(serverUrl, 'b');
  const member = await getMyChannel(database, 'channel');
  expect([member?.messageCount, member?.viewedAt, member?.manuallyUnread]).toEqual([messageCount, 1999, true]);
});

test('a burn-on-read post shows its text once revealed, and can then be burnt', async () => {
  const {serverUrl, database, server} = await signedInServer();
  const post = server.as('bob').post('channel', 'secret', {type: PostTypes.BURN_ON_READ});
  await fetchPostById(serverUrl, post.id);
  expect((await getPostById(database, post.id))?.message).toBe('');
  await revealBoRPost(serverUrl, post.id);
  expect((await getPostById(database, post.id))?.message).toBe('secret');
  await burnPostNow(serverUrl, post);
  expect(await getPostById(database, post.id)).toBeUndefined();
});

test('an acknowledgement stands once, beside the post’s other metadata, until it is withdrawn', async () => {
  const priority = {priority: 'urgent', requested_ack: true} as const;
  const {serverUrl, database} = await signedInServer({posts: [aPost({user_id: 'other', metadata: {priority}})]});
  const post = await getPostById(database, 'post');
  await acknowledgePost(serverUrl, 'post');
  await acknowledgePost(serverUrl, 'post');
  expect(post?.metadata).toMatchObject({priority, acknowledgements: [{user_id: 'user'}]});
  await unacknowledgePost(serverUrl, 'post');
  expect(post?.metadata).toEqual({priority, acknowledgements: []});
});
