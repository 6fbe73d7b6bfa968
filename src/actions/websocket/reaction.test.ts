import {hearEvents} from '@test/events';
import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {queryAllCustomEmojis} from '@/database/queries/custom_emoji';
import {queryReactionsForPost} from '@/database/queries/reaction';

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
