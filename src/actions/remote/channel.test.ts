import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {queryChannelMembers} from '@/database/queries/channel';
import {control as disk} from '@/platform/sqlite/driver.sim';

import {fetchCategories} from './category';
import {fetchChannelCreator, fetchMyChannel, fetchMyChannelsForTeam} from './channel';
import {fetchThread} from './thread';

test.each([
  {name: 'brings channels and categories', refused: 'nothing', result: {channels: [{}, {}], categories: [{}, {}, {}]}},
  {name: 'does without categories', refused: '/categories', result: {channels: [{}, {}], categories: []}},
  {name: 'fails without memberships', refused: '/members', result: {error: {status_code: 403}}},
])('fetchMyChannelsForTeam $name', async ({refused, result}) => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(403, refused);
  expect(await fetchMyChannelsForTeam(serverUrl, 'team')).toMatchObject(result);
});

test('fetching the creator does not take their stored admin mark', async () => {
  const {serverUrl, database} = await signedInServer({
    prepare: (server) => server.addChannel({id: 'mine', name: 'mine', creator_id: 'user', admins: ['alice']}),
  });
  expect(await fetchChannelCreator(serverUrl, 'mine')).toMatchObject({user: {username: 'alice'}});
  expect(await queryChannelMembers(database, 'mine').fetch()).toMatchObject([{userId: 'user', schemeAdmin: true}]);
});

test.each([
  {name: 'a channel', fetch: (serverUrl: string) => fetchMyChannel(serverUrl, 'new')},
  {name: 'the categories', fetch: (serverUrl: string) => fetchCategories(serverUrl, 'team')},
  {name: 'a thread', fetch: (serverUrl: string) => fetchThread(serverUrl, 'team', 'root')},
])('fetching $name fails when it cannot be stored', async ({fetch}) => {
  const {serverUrl, server} = await signedInServer({posts: [aPost({id: 'root'})]});
  server.addChannel({id: 'new'});
  server.as('alice').reply('root', 'answer');
  disk.failNextWrite();
  expect(await fetch(serverUrl)).toHaveProperty('error');
});
