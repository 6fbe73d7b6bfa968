import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {PostTypes} from '@/constants/post';
import {getPostById} from '@/database/queries/post';

import {acknowledgePost} from './acknowledgement';
import {burnPostNow, revealBoRPost} from './burn_on_read';
import {markPostAsUnread} from './channel_unread';
import {fetchPostById} from './post';
import {deletePost, editPost, togglePinPost} from './post_change';

test.each([false, true])('togglePinPost turns a pin of %s, here and on the server', async (isPinned) => {
  const {serverUrl, database, server} = await signedInServer({posts: [aPost({is_pinned: isPinned})]});
  await togglePinPost(serverUrl, 'post');
  expect(server.state.posts.get('post')?.is_pinned).toBe(!isPinned);
  expect((await getPostById(database, 'post'))?.isPinned).toBe(!isPinned);
});

test('a late answer to pinning a post pins none that somebody has unpinned since', async () => {
  const {serverUrl, database, server, handled} = await connectedServer({posts: [aPost()]});
  const release = server.delayAnswer('/pin');
  const pinning = togglePinPost(serverUrl, 'post');
  await eventually(() => expect(server.state.posts.get('post')?.is_pinned).toBe(true));
  server.as('bob').request('POST', '/api/v4/posts/post/unpin');
  await handled();
  release();
  await pinning;
  expect((await getPostById(database, 'post'))?.isPinned).toBe(false);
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
});

test('an empty answer, as of a proxy, is no edit: the text would be gone', async () => {
  const {serverUrl, server} = await signedInServer({posts: [aPost()]});
  server.answerWith(200, '/patch', {body: Buffer.alloc(0)});
  expect(await editPost(serverUrl, 'post', 'changed', [])).toHaveProperty('error');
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
