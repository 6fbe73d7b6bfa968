import {hearEvents} from '@test/events';
import {aPost} from '@test/fixtures';
import {storeRows} from '@test/server_database';
import {signedInServer} from '@test/signed_in_server';

import {getPostById} from '@/database/queries/post';
import {files} from '@/platform/files';
import {getLocalFilePathFromFile} from '@/utils/file/cache';

const aSecret = (user_id = 'user') => aPost({type: 'burn_on_read', user_id, create_at: Date.now()});

test("the author learns who has looked, and the last one starts the author's time", async () => {
  const {database, server} = await signedInServer({posts: [aSecret()]});
  server.addUser({id: 'carol', username: 'carol'});
  server.as('carol').join('channel');
  const metadataAfterLookOf = async (name: string) => {
    await hearEvents(server, () => server.as(name).request('GET', '/api/v4/posts/post/reveal'));
    return (await getPostById(database, 'post'))?.metadata;
  };
  expect(await metadataAfterLookOf('carol')).not.toHaveProperty('expire_at');
  expect(await metadataAfterLookOf('bob')).toMatchObject({
    recipients: ['carol', 'other'],
    expire_at: expect.any(Number),
  });
});

test("the author's time does not start on somebody else's post", async () => {
  const {database, server} = await signedInServer({posts: [aSecret('other')]});
  await hearEvents(server, () => server.emit('burn_on_read_all_revealed', {post_id: 'post', sender_expire_at: 5}));
  expect((await getPostById(database, 'post'))?.metadata?.expire_at).toBeUndefined();
});

test('only a burn-on-read post burns, together with the copies of its files', async () => {
  const {serverUrl, database, server} = await signedInServer({posts: [aSecret(), aPost({id: 'plain'})]});
  const copies = ['post', 'plain'].map((postId) => ({id: `file${postId}`, postId, name: 'plan.pdf'}));
  const stored = await storeRows(database.table('File'), ...copies);
  const paths = stored.map((file) => getLocalFilePathFromFile(serverUrl, file));
  await Promise.all(paths.map((path) => files.writeText(path, 'Secret')));
  await hearEvents(server, () => ['post', 'plain'].forEach((post_id) => server.emit('post_burned', {post_id})));
  expect(await database.table('Post').fetchIds()).toEqual(['plain']);
  expect(paths.map((path) => files.exists(path))).toEqual([false, true]);
});

test('the author can read a thread there at the moment when everybody has revealed the post', async () => {
  const {database, server} = await signedInServer({posts: [aSecret()]});
  await hearEvents(server, () => {
    server.emit('burn_on_read_all_revealed', {post_id: 'post', sender_expire_at: 5});
    server.emit('thread_read_changed', {thread_id: 'root', channel_id: 'channel', timestamp: 1});
  });
  expect((await getPostById(database, 'post'))?.metadata?.expire_at).toBe(5);
});
