import {signedInServer} from '@test/signed_in_server';

import {queryChannelMembers} from '@/database/queries/channel';

import {fetchChannelCreator, fetchMyChannelsForTeam} from './channel';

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
