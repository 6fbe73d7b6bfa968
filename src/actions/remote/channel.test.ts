import {aChannelMembership} from '@test/fixtures';
import {sidebarOf} from '@test/sidebar';
import {signedInServer} from '@test/signed_in_server';
import {emissionsOf} from '@test/streams';

import {getMyChannel, queryChannelMembers} from '@/database/queries/channel';
import {getLoadingTeamChannelsSubject} from '@/utils/team_loading';

import {fetchAllMyChannelsForAllTeams, fetchChannelCreator, fetchMyChannelsForTeam} from './channel';

test.each([
  {name: 'stores channels and categories', fails: false, isStored: true, isListed: true, loads: [0, 1, 0]},
  {
    name: 'does without categories',
    refused: '/categories',
    fails: false,
    isStored: true,
    isListed: false,
    loads: [0, 1, 0],
  },
  {
    name: 'fails without memberships',
    refused: '/members',
    fails: true,
    isStored: false,
    isListed: false,
    loads: [0, 1, 0],
  },
  {name: 'can only fetch', fetchOnly: true, fails: false, isStored: false, isListed: false, loads: [0]},
])('fetchMyChannelsForTeam $name', async ({refused, fetchOnly, ...expected}) => {
  const {serverUrl, database, server} = await signedInServer();
  server.addChannel({id: 'new', name: 'new'});
  if (refused) {
    server.answerWith(403, refused);
  }
  const loads = await emissionsOf(getLoadingTeamChannelsSubject(serverUrl));

  const result = await fetchMyChannelsForTeam(serverUrl, 'team', true, 0, fetchOnly);

  expect(expected).toMatchObject({
    fails: 'error' in result,
    isStored: Boolean(await getMyChannel(database, 'new')),
    isListed: (await sidebarOf(database)).Channels.includes('new'),
    loads,
  });
});

test('leaving out the conversations leaves out their memberships', async () => {
  const {serverUrl} = await signedInServer({prepare: (server) => server.addConversation('alice', 'bob')});
  const result = await fetchMyChannelsForTeam(serverUrl, 'team', true, 0, true, true);
  expect(result).toHaveProperty('channels.length', 2);
  expect(result).toHaveProperty('memberships.length', 2);
});

test.each([
  {name: 'a short page', status: 200, memberships: 400, pages: 3},
  {name: 'a failed page', status: 403, memberships: 200, pages: 2},
])('the memberships of all teams end with $name', async ({status, memberships, pages}) => {
  const {serverUrl, server} = await signedInServer();
  const fullPage = Array.from({length: 200}, (_, index) => aChannelMembership({channel_id: `channel ${index}`}));
  server.answerWith(200, /channel_members\?page=[01]/, {body: fullPage});
  if (status !== 200) {
    server.answerWith(status, 'channel_members?page=1');
  }

  const result = await fetchAllMyChannelsForAllTeams(serverUrl, 0, false, true);

  expect(result).toHaveProperty('memberships.length', memberships);
  expect(server.requests.filter((request) => request.endsWith('/channel_members'))).toHaveLength(pages);
});

test('fetching the creator does not take their stored admin mark', async () => {
  const {serverUrl, database} = await signedInServer({
    prepare: (server) => server.addChannel({id: 'mine', name: 'mine', creator_id: 'user', admins: ['alice']}),
  });
  expect(await fetchChannelCreator(serverUrl, 'mine')).toMatchObject({user: {username: 'alice'}});
  expect(await queryChannelMembers(database, 'mine').fetch()).toMatchObject([{userId: 'user', schemeAdmin: true}]);
});
