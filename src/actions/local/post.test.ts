import {aFile, aPost, aReaction} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {sendEphemeralPost} from '@/actions/remote/ephemeral_post';
import {getPostById, getRecentPostsInChannel} from '@/database/queries/post';

import {updateDraftMessage} from './draft';
import {markPostAsDeleted, removePost, updatePostTranslation} from './post';

test('a removed post takes its files and reactions with it, and leaves the reply that was being written', async () => {
  const post = aPost({metadata: {files: [aFile()], reactions: [aReaction()]}});
  const {serverUrl, database} = await signedInServer({posts: [post]});
  await updateDraftMessage(serverUrl, 'channel', 'post', 'reply');
  const counts = () =>
    Promise.all(['Post', 'File', 'Reaction', 'Draft'].map((name) => database.table(name).fetchCount()));
  expect(await counts()).toEqual([1, 1, 1, 1]);
  await removePost(serverUrl, post);
  expect(await counts()).toEqual([0, 0, 0, 1]);
});

test('translations add up, and go with the text when the post is deleted', async () => {
  const {serverUrl, database} = await signedInServer({posts: [aPost()]});
  const post = await getPostById(database, 'post');
  await updatePostTranslation(serverUrl, 'post', 'de', {state: 'ready'});
  await updatePostTranslation(serverUrl, 'post', 'fr', {state: 'skipped'});
  expect(post?.metadata).toEqual({translations: {de: {state: 'ready'}, fr: {state: 'skipped'}}});
  await markPostAsDeleted(serverUrl, {id: 'post'}, {prepareRecordsOnly: false});
  expect([post?.message, post?.metadata, Boolean(post?.deleteAt)]).toEqual(['', null, true]);
});

test('an ephemeral post shows in the channel and never reaches the server', async () => {
  const {serverUrl, database, server} = await signedInServer();
  await sendEphemeralPost(serverUrl, 'for you', 'channel');
  const shown = await getRecentPostsInChannel(database, 'channel');
  expect(shown).toMatchObject([{message: 'for you', type: 'system_ephemeral', userId: 'user'}]);
  expect(server.requests).toEqual([]);
});
