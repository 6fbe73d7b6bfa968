import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {addRecentReaction} from '@/actions/local/reaction';
import {queryReactionsForPost} from '@/database/queries/reaction';
import {getRecentReactions} from '@/database/queries/system';

import {addReaction, handleReactionToLatestPost, toggleReaction} from './reaction';

test('two names of one emoji are one reaction', async () => {
  const {serverUrl, database, server} = await signedInServer({posts: [aPost()]});
  const stored = async () => (await queryReactionsForPost(database, 'post').fetch()).map((row) => row.emojiName);
  await toggleReaction(serverUrl, 'post', 'thumbsup');
  await addReaction(serverUrl, 'post', '+1');
  expect([await stored(), server.requests]).toEqual([['+1'], ['POST /api/v4/reactions']]);

  server.answerWith(403, 'DELETE', {times: 1});
  expect(await toggleReaction(serverUrl, 'post', '+1')).toHaveProperty('error');
  expect(await stored()).toEqual(['+1']);
  await toggleReaction(serverUrl, 'post', '+1');
  expect([await stored(), await getRecentReactions(database)]).toEqual([[], ['+1']]);
});

test.each([
  {name: 'the channel', threads: 'disabled', rootId: undefined, target: 'reply'},
  {name: 'a channel that hides replies', threads: 'always_on', rootId: undefined, target: 'lonely'},
  {name: 'a thread', threads: 'always_on', rootId: 'root', target: 'reply'},
  {name: 'a thread without replies', threads: 'always_on', rootId: 'lonely', target: 'lonely'},
])('the shortcut reacts to the last post of $name', async ({threads, rootId, target}) => {
  const {serverUrl} = await signedInServer({
    config: {CollapsedThreads: threads},
    currentChannelId: 'town-square',
    posts: [
      aPost({id: 'root', create_at: 1}),
      aPost({id: 'lonely', create_at: 2}),
      aPost({id: 'reply', root_id: 'root', create_at: 3}),
    ],
  });
  expect(await handleReactionToLatestPost(serverUrl, 'tada', true, {channelId: 'channel', rootId})).toMatchObject({
    reaction: {post_id: target},
  });
});

test('the recent emoji are the last 27 used, each once', async () => {
  const {serverUrl, database} = await signedInServer();
  const names = Array.from({length: 27}, (_, number) => `e${number}`);
  await addRecentReaction(serverUrl, names, {prepareRecordsOnly: false});
  await addRecentReaction(serverUrl, ['e5', 'thumbsup'], {prepareRecordsOnly: false});
  const recent = await getRecentReactions(database);
  expect([recent.length, ...recent.slice(0, 3), recent.at(-1)]).toEqual([27, '+1', 'e5', 'e26', 'e1']);
});
