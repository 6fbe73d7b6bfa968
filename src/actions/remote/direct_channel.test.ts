import {aUser} from '@test/fixtures';
import {sidebarOf} from '@test/sidebar';
import {signedInServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {orThrow} from '@/actions/frame';
import {updateChannelsDisplayName} from '@/actions/local/channel_name';
import {getChannelById, getCurrentChannel, queryChannelMembers, queryChannelsByTypes} from '@/database/queries/channel';
import {testDevice} from '@/platform/testing';
import {EphemeralStore} from '@/utils/ephemeral_store';

import {fetchMyChannel} from './channel';
import {fetchDirectChannelsInfo, fetchMissingDirectChannelsInfo} from './channel_name';
import {fetchProfilesInChannel} from './channel_profiles';
import {switchToChannelById} from './channel_switch';
import {convertGroupMessageToPrivateChannel, createDirectChannel, createGroupChannel} from './direct_channel';

function serverWithCarolAndTwoTeams() {
  return signedInServer({
    prepare: (server) => {
      server.addUser({id: 'third', username: 'carol'});
      server.addTeam({id: 'second', name: 'second'});
    },
  });
}

test.each([
  {userId: 'other', name: 'Bob Baker', members: 2},
  {userId: 'user', name: 'Alice Archer', members: 1},
])('a direct conversation is made once, as $name, by a single request', async ({userId, name, members}) => {
  const {serverUrl, database, server} = await serverWithCarolAndTwoTeams();
  server.stall((request) => request.path !== '/api/v4/channels/direct');

  const {id} = orThrow(await createDirectChannel(serverUrl, userId)).data;
  expect(await createDirectChannel(serverUrl, userId)).toMatchObject({data: {id, display_name: name}});

  expect(server.requests.filter((request) => request.endsWith('/channels/direct'))).toHaveLength(1);
  expect(await queryChannelMembers(database, id).fetchCount()).toBe(members);
  expect((await sidebarOf(database, 'second'))['Direct Messages']).toEqual([id]);
  const shown = database.table('Preference').where({category: 'direct_channel_show', name: userId, value: 'true'});
  server.reset();
  await waitFor(async () => expect(await shown.fetchCount()).toBe(1));
  expect(EphemeralStore.creatingDMorGMTeammates.of(serverUrl).get()).toEqual([]);
});

test.each(['new', 'known only to the server'])('a group conversation opens that is %s', async (state) => {
  const {serverUrl, database, server} = await serverWithCarolAndTwoTeams();
  testDevice.facts.setTablet(true);
  if (state !== 'new') {
    server.as('bob').post(server.addConversation('alice', 'bob', 'carol').id, 'Hello');
  }

  const {id} = orThrow(await createGroupChannel(serverUrl, ['third', 'other'])).data;
  await switchToChannelById(serverUrl, id);

  expect((await getCurrentChannel(database))?.displayName).toBe('Bob Baker, carol');
  expect((await sidebarOf(database))['Direct Messages']).toEqual([id]);
});

test('a converted group conversation stands only among the channels of its new team', async () => {
  const {serverUrl, database} = await serverWithCarolAndTwoTeams();
  const {id} = orThrow(await createGroupChannel(serverUrl, ['third', 'other'])).data;

  await convertGroupMessageToPrivateChannel(serverUrl, id, 'team', 'Our Plans');

  expect(await getChannelById(database, id)).toMatchObject({type: 'P', teamId: 'team', name: 'our-plans'});
  expect(await sidebarOf(database)).toEqual({Channels: [id, 'channel', 'town-square']});
  expect(await sidebarOf(database, 'second')).not.toHaveProperty('Direct Messages');
});

test('stored conversations get the names of their members, and follow a change of name', async () => {
  const {serverUrl, database} = await signedInServer({
    prepare: (server) => {
      server.addUser({username: 'carol'});
      server.addConversation('alice', 'bob');
      server.addConversation('alice', 'carol');
      server.addConversation('alice', 'bob', 'carol');
    },
  });
  const channels = await queryChannelsByTypes(database, ['D', 'G']).fetch();
  const names = () => channels.map(({displayName}) => displayName).sort();

  await fetchDirectChannelsInfo(serverUrl, channels);
  expect(names()).toEqual(['Bob Baker', 'Bob Baker, carol', 'carol']);

  await updateChannelsDisplayName(serverUrl, channels, [aUser({id: 'other', first_name: 'Rob', last_name: 'Baker'})], {
    prepareRecordsOnly: false,
  });
  expect(names()).toEqual(['Rob Baker', 'carol', 'carol, Rob Baker']);
});

test('a group conversation that could not be named at first gets its name later, also after it was opened', async () => {
  const {serverUrl, database, server} = await serverWithCarolAndTwoTeams();
  const {id} = server.addConversation('alice', 'bob', 'carol');
  server.answerByProxy(404, '/users/group_channels', {times: 1});
  await fetchMyChannel(serverUrl, id);
  const name = async () => {
    await fetchMissingDirectChannelsInfo(serverUrl, [{...server.state.channels.require(id)}]);
    return (await getChannelById(database, id))?.displayName;
  };
  expect(await name()).toBe('alice, bob, carol');
  // The beginning of the conversation, which shows its members, fetches them like this.
  await fetchProfilesInChannel(serverUrl, id, {excludedUserId: 'user'});
  expect(await name()).toBe('Bob Baker, carol');
});
