import {stopClock} from '@test/clock';
import {aUser} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {orThrow} from '@/actions/frame';
import {updateChannelsDisplayName} from '@/actions/local/channel_name';
import {SECOND} from '@/constants/durations';
import {getMembersCountByChannelsId, queryChannelsById} from '@/database/queries/channel';
import {getUserById, queryAllUsers} from '@/database/queries/user';

import {fetchMyChannel} from './channel';
import {fetchMissingDirectChannelsInfo} from './channel_name';
import {fetchProfilesInChannel, fetchProfilesPerChannels} from './channel_profiles';
import {fetchUserOrGroupsByMentionNames} from './mention';
import {fetchStatusByIds} from './status';
import {
  fetchProfiles,
  fetchTeamAndChannelMembership,
  fetchUsersByIds,
  searchProfiles,
  updateAllUsersSince,
  updateUsersNoLongerVisible,
} from './user';

const CAROL = {id: 'carol', username: 'carol'};

test('fetchUsersByIds asks once for those who are not stored', async () => {
  const {serverUrl, server} = await signedInServer();
  server.addUser(CAROL);
  await fetchUsersByIds(serverUrl, ['other', 'carol', 'carol', 'user']);
  const {users, existingUsers} = orThrow(await fetchUsersByIds(serverUrl, ['carol']));
  expect(server.received.map(({body}) => body)).toEqual([['carol']]);
  expect([users, existingUsers.map(({id}) => id)]).toEqual([[], ['carol']]);
});

test('a user who is asked for again gets a name, although the first request hangs', async () => {
  const {serverUrl, server} = await signedInServer();
  server.addUser(CAROL);
  stopClock();
  server.stall('/users/ids', {times: 1});
  const hanging = fetchUsersByIds(serverUrl, ['carol']);
  await server.waitForRequest('/users/ids');
  await jest.advanceTimersByTimeAsync(SECOND);
  const {users} = orThrow(await fetchUsersByIds(serverUrl, ['carol']));
  expect(users).toMatchObject([CAROL]);
  server.reset();
  await hanging;
});

test.each([
  {name: 'a page changes everybody but the current user', fetch: (url: string) => fetchProfiles(url), other: 'New'},
  {
    name: 'so do the members of a channel',
    fetch: (url: string) => fetchProfilesInChannel(url, 'town-square'),
    other: 'New',
  },
  {name: 'a search only adds', fetch: (url: string) => searchProfiles(url, 'New'), other: ''},
])('$name', async ({fetch, other}) => {
  const {serverUrl, database, server} = await signedInServer();
  server.addUser(CAROL);
  ['alice', 'bob', 'carol'].forEach((name) =>
    server.as(name).request('PUT', '/api/v4/users/me/patch', {nickname: 'New'}),
  );
  await fetch(serverUrl);
  const stored = await queryAllUsers(database).fetch();
  expect(Object.fromEntries(stored.map(({id, nickname}) => [id, nickname]))).toEqual({user: '', other, carol: 'New'});
});

test('updateAllUsersSince asks in hundreds, and keeps what came when one request fails', async () => {
  const {serverUrl, database, operator, server} = await signedInServer();
  const users = Array.from({length: 120}, (_, index) => aUser({id: `u${index}`}));
  await operator.handleUsers({users, prepareRecordsOnly: false});
  server.as('bob').request('PUT', '/api/v4/users/me/patch', {first_name: 'Robert'});
  server.answerWith(403, ({body}) => Array.isArray(body) && !body.includes('other'));
  expect(await updateAllUsersSince(serverUrl, 1)).toMatchObject({userUpdates: [{id: 'other'}]});
  expect(server.requests).toHaveLength(2);
  expect((await getUserById(database, 'other'))?.firstName).toBe('Robert');
});

test('updateUsersNoLongerVisible never deletes the current user', async () => {
  const {serverUrl, database, server} = await signedInServer();
  server.answerWith(200, '/known', {body: []});
  await updateUsersNoLongerVisible(serverUrl, {prepareRecordsOnly: false});
  expect(await queryAllUsers(database).fetchIds()).toEqual(['user']);
});

test('a channel that fails does not keep the members of the others from being stored', async () => {
  const {serverUrl, database, server} = await signedInServer();
  server.addUser(CAROL);
  const {id} = server.addConversation('alice', 'carol');
  expect(await fetchProfilesPerChannels(serverUrl, ['nowhere', id], 'user')).toMatchObject({
    data: [
      {channelId: 'nowhere', error: expect.anything()},
      {channelId: id, users: [CAROL]},
    ],
  });
  expect((await getMembersCountByChannelsId(database, [id])).get(id)).toBe(1);
  expect(await getUserById(database, 'carol')).toBeDefined();
});

test.each([
  {answer: 'all', name: 'Bob Baker, carol'},
  {answer: 'one', name: 'Bob Baker'},
])(
  'a group conversation that bears the name of its only known member gets $answer of the others, once',
  async (row) => {
    const {serverUrl, database, server} = await signedInServer();
    const carol = server.addUser(CAROL);
    const {id} = server.addConversation('alice', 'bob', 'carol');
    await fetchMyChannel(serverUrl, id);
    await fetchUsersByIds(serverUrl, [carol.id]);
    // The user's profile asks this when it opens.
    await fetchTeamAndChannelMembership(serverUrl, carol.id, 'team', id);
    const stored = await queryChannelsById(database, [id]).fetch();
    await updateChannelsDisplayName(serverUrl, stored, [carol], {prepareRecordsOnly: false});
    expect(stored[0].displayName).toBe('carol');
    server.reset();
    if (row.answer === 'one') {
      server.state.channelMembers.delete(id, carol.id);
    }
    const ask = () => fetchMissingDirectChannelsInfo(serverUrl, [{...server.state.channels.require(id)}]);
    expect(await ask()).toMatchObject({directChannels: [{display_name: row.name}]});
    expect(await ask()).toMatchObject({directChannels: []});
    expect(server.requests).toHaveLength(1);
  },
);

test.each([
  {code: 200, status: 'away'},
  {code: 403, status: 'offline'},
])('450 statuses take three requests; after answers $code a user who is away counts as $status', async (row) => {
  const {serverUrl, database, server} = await signedInServer();
  server.state.statuses.set('other', {user_id: 'other', status: 'away', manual: true});
  server.answerWith(row.code);
  await fetchStatusByIds(serverUrl, [...Array.from({length: 449}, (_, index) => `u${index}`), 'other']);
  expect(server.requests).toHaveLength(3);
  expect((await getUserById(database, 'other'))?.status).toBe(row.status);
});

test.each([
  {name: 'is asked for once', failing: 'nothing', askedAgain: false},
  {name: 'is asked for again when the users could not be fetched', failing: '/usernames', askedAgain: true},
  {name: 'is asked for again when the groups could not be fetched', failing: '/groups?q=nobody', askedAgain: true},
])('a mention of nobody $name', async ({failing, askedAgain}) => {
  const {serverUrl, server} = await signedInServer();
  server.addUser(CAROL);
  server.addGroup({name: 'cooks'});
  server.answerWith(403, failing);
  await fetchUserOrGroupsByMentionNames(serverUrl, ['bob', 'carol', 'cooks', 'nobody']);
  expect(server.received[0].body).toEqual(['carol', 'cooks', 'nobody']);
  server.reset();
  await fetchUserOrGroupsByMentionNames(serverUrl, ['bob', 'nobody']);
  expect(server.requests).toEqual(askedAgain ? ['POST /api/v4/users/usernames', 'GET /api/v4/groups'] : []);
});
