import {eventually} from '@test/eventually';
import {emptyServerDatabase, storeRows} from '@test/server_database';
import {emissionsOf} from '@test/streams';

import type {PostModel} from '@/database/models/post';
import {EphemeralStore} from '@/utils/ephemeral_store';

import {queryDraftsForTeam} from './draft';
import {getRecentPostsInChannel, observeLossOfPost} from './post';
import {observePostSaved} from './saved_post';
import {queryThreads} from './thread';

test('reads of the newest posts stay inside the newest chunk', async () => {
  const database = await emptyServerDatabase();
  await storeRows(
    database.table('Post'),
    {id: 'root', channelId: 'c', createAt: 1},
    {id: 'first', channelId: 'c', createAt: 10},
    {id: 'deleted', channelId: 'c', createAt: 15, rootId: 'root', deleteAt: 16},
    {id: 'last', channelId: 'c', createAt: 20},
    {id: 'beyond', channelId: 'c', createAt: 30, rootId: 'root'},
  );
  const chunks = [
    {earliest: 1, latest: 1},
    {earliest: 10, latest: 20},
  ];
  await storeRows(database.table('PostsInChannel'), ...chunks.map((chunk) => ({...chunk, channelId: 'c'})));

  expect((await getRecentPostsInChannel(database, 'c')).map(({id}) => id)).toEqual(['last', 'first']);
});

test('a post that was just unsaved is not saved, whatever is stored', async () => {
  const database = await emptyServerDatabase();
  await storeRows(database.table('Preference'), {category: 'flagged_post', name: 'p', value: 'true'});
  const isSaved = await emissionsOf(observePostSaved(database, 'p', 'server'));
  EphemeralStore.addRecentlyUnsavedSavedPost('server', 'p');
  EphemeralStore.clearRecentlyUnsavedSavedPost('server', 'p');
  expect(isSaved).toEqual([true, false, true]);
});

test.each([
  {how: 'is marked as deleted', lose: (post: PostModel) => post.update((row) => void (row.deleteAt = 1)), told: [true]},
  {how: 'burns', lose: (post: PostModel) => post.destroyPermanently(), told: [true]},
  {how: 'has arrived', pendingPostId: 'p', lose: (post: PostModel) => post.destroyPermanently(), told: []},
])('who looks at the picture of a message that $how is told: $told', async ({pendingPostId = '', lose, told}) => {
  const database = await emptyServerDatabase();
  const [post] = await storeRows(database.table('Post'), {id: 'p', pendingPostId});
  const losses: boolean[] = [];
  observeLossOfPost(database, 'p').subscribe((isLost) => losses.push(isLost));
  await post.update((row) => void (row.message = 'edited'));
  await lose(post);
  await eventually(() => expect(losses).toEqual(told));
});

async function withChannels() {
  const database = await emptyServerDatabase();
  await storeRows(
    database.table('Channel'),
    {id: 'own', teamId: 'team', type: 'O'},
    {id: 'archived', teamId: 'team', type: 'O', deleteAt: 1},
    {id: 'foreign', teamId: 'other', type: 'O'},
    {id: 'dm', type: 'D'},
  );
  return {database, channelIds: ['own', 'archived', 'foreign', 'dm']};
}

test("a team's drafts are those of its live channels and of conversations, newest first", async () => {
  const {database, channelIds} = await withChannels();
  await storeRows(database.table('Draft'), ...channelIds.map((id, updateAt) => ({id, channelId: id, updateAt})));
  expect(await queryDraftsForTeam(database, 'team').fetchIds()).toEqual(['dm', 'own']);
});

test.each([
  {scope: {teamId: 'team'}, found: ['own']},
  {scope: {teamId: 'team', includeDmGm: true}, found: ['dm', 'own']},
  {scope: {}, found: ['foreign', 'own']},
  {scope: {includeDmGm: true}, found: ['dm', 'foreign', 'own']},
])('the followed threads in $scope are those of live channels', async ({scope, found}) => {
  const {database, channelIds} = await withChannels();
  await storeRows(database.table('Post'), ...channelIds.map((id) => ({id, channelId: id})));
  await storeRows(database.table('Thread'), ...channelIds.map((id) => ({id, isFollowing: true, replyCount: 1})));
  expect((await queryThreads(database, scope).fetchIds()).sort()).toEqual(found);
});
