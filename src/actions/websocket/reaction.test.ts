import {hearEvents} from '@test/events';
import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {fetchPostsForChannel} from '@/actions/remote/post';
import {queryAllCustomEmojis} from '@/database/queries/custom_emoji';
import {queryReactionsForPost} from '@/database/queries/reaction';
import {delay} from '@/utils/promises';

test('reactions, also with a new emoji, come and go one by one', async () => {
  const {database, server} = await signedInServer({posts: [aPost()]});
  await hearEvents(server, () => {
    server.addEmoji('ours');
    server.as('alice').react('post', 'smile');
    server.as('bob').react('post', 'smile');
    server.as('bob').react('post', 'ours');
    server.as('bob').unreact('post', 'smile');
  });
  expect(await queryReactionsForPost(database, 'post').fetchIds()).toEqual(['post-user-smile', 'post-other-ours']);
  expect(await queryAllCustomEmojis(database).fetchCount()).toBe(1);
});

test('a reaction stays when an answer comes that the server wrote before it', async () => {
  const {serverUrl, database, server} = await signedInServer({posts: [aPost()]});
  server.as('alice').react('post', 'smile');
  const release = server.delayAnswer('/channels/channel/posts');
  const fetching = fetchPostsForChannel(serverUrl, 'channel');
  await server.waitForRequest('/channels/channel/posts');
  await delay(50);
  await hearEvents(server, () => server.as('bob').react('post', 'smile'));
  release();
  await fetching;
  expect((await queryReactionsForPost(database, 'post').fetchIds()).sort()).toEqual([
    'post-other-smile',
    'post-user-smile',
  ]);
});
