import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {getPostById} from '@/database/queries/post';

import {acknowledgePost, unacknowledgePost} from './acknowledgement';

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
