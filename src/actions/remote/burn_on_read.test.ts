import {signedInServer} from '@test/signed_in_server';

import {PostTypes} from '@/constants/post';
import {openDatabases} from '@/database/manager/open_databases';
import {ServerDataOperator} from '@/database/operator/server';
import {getPostById} from '@/database/queries/post';

import {burnPostNow, revealBoRPost} from './burn_on_read';
import {fetchPostsForChannel} from './post';

test('a burn-on-read post shows its text once revealed, and can then be burnt for good', async () => {
  const {serverUrl, database, server} = await signedInServer();
  const post = server.as('bob').post('channel', 'secret', {type: PostTypes.BURN_ON_READ});
  await fetchPostsForChannel(serverUrl, 'channel');
  expect((await getPostById(database, post.id))?.message).toBe('');
  await revealBoRPost(serverUrl, post.id);
  expect((await getPostById(database, post.id))?.message).toBe('secret');
  await burnPostNow(serverUrl, post);
  // As after a restart.
  openDatabases.serverDatabases.set(serverUrl, {database, operator: new ServerDataOperator(database)});
  await fetchPostsForChannel(serverUrl, 'channel');
  expect(await getPostById(database, post.id)).toBeUndefined();
});
