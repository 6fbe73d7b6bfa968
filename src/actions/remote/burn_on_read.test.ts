import {signedInServer} from '@test/signed_in_server';

import {PostTypes} from '@/constants/post';
import {getPostById} from '@/database/queries/post';

import {burnPostNow, revealBoRPost} from './burn_on_read';
import {fetchPostById} from './post';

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
