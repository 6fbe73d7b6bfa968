import {aTeam} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';
import {firstValueFrom} from 'rxjs';

import {getDefaultChannelForTeam} from '@/database/queries/channel';
import {queryMyTeams} from '@/database/queries/team';
import {testDevice} from '@/platform/testing';
import {EphemeralStore} from '@/utils/ephemeral_store';

import {fetchTeamsForComponent, updateCanJoinTeams} from './team';
import {addCurrentUserToTeam, addUsersToTeam} from './team_member';

const KITCHEN = {id: 'kitchen', allow_open_invite: true, members: ['bob']};

test.each([
  {name: 'stores it with its channels', failing: 'nothing', teams: ['team', 'kitchen'], hasChannel: true},
  {name: 'stores it even without its channels', failing: '/channels', teams: ['team', 'kitchen'], hasChannel: false},
  {name: 'stores nothing when refused', failing: 'POST /api/v4/teams', teams: ['team'], hasChannel: false},
])('joining a team $name', async ({failing, teams, hasChannel}) => {
  const {serverUrl, database, server} = await signedInServer({prepare: (cast) => cast.addTeam(KITCHEN)});
  server.answerWith(403, failing);
  const result = await addCurrentUserToTeam(serverUrl, 'kitchen');
  expect('error' in result).toBe(teams.length === 1);
  expect(await queryMyTeams(database).fetchIds()).toEqual(teams);
  expect(Boolean(await getDefaultChannelForTeam(database, 'kitchen'))).toBe(hasChannel);
  expect(EphemeralStore.isAddingToTeam(serverUrl, 'kitchen')).toBe(false);
});

test("a tablet fetches the posts of the joined team's first channel", async () => {
  const {serverUrl, database, server} = await signedInServer({prepare: (cast) => cast.addTeam(KITCHEN)});
  testDevice.facts.setTablet(true);
  await addCurrentUserToTeam(serverUrl, 'kitchen');
  const {path} = await server.waitForRequest('/posts');
  expect(path).toBe(`/api/v4/channels/${(await getDefaultChannelForTeam(database, 'kitchen'))?.id}/posts`);
});

test('somebody who cannot be added does not keep the others out', async () => {
  const {serverUrl, database, server} = await signedInServer();
  server.addUser({id: 'carol', username: 'carol', teamIds: []});
  expect(await addUsersToTeam(serverUrl, 'team', ['nobody', 'carol'])).toMatchObject({
    members: [{user_id: 'nobody', error: expect.anything()}, {user_id: 'carol'}],
  });
  expect(await database.table('TeamMembership').fetchIds()).toEqual(['team-user', 'team-carol']);
});

test.each([
  {page: 0, offered: 59, hasMore: true},
  {page: 1, offered: 10, hasMore: false},
])('of 70 teams with one joined, page $page offers $offered', async ({page, offered, hasMore}) => {
  const {serverUrl, server} = await signedInServer();
  Array.from({length: 69}, (_, index) => server.addTeam({...KITCHEN, id: `z${index}`}));
  server.state.teams.require('team').allow_open_invite = true;
  expect(await fetchTeamsForComponent(serverUrl, page)).toMatchObject({teams: {length: offered}, hasMore});
});

test.each([
  {delete_at: 0, canJoin: true},
  {delete_at: 5, canJoin: false},
])('a team on the second page with delete_at $delete_at can be joined: $canJoin', async ({delete_at, canJoin}) => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(200, 'teams?page=0', {body: Array.from({length: 60}, () => aTeam())});
  server.answerWith(200, 'teams?page=1', {body: [aTeam({id: 'kitchen', delete_at})]});
  EphemeralStore.setCanJoinOtherTeams(serverUrl, !canJoin);
  await updateCanJoinTeams(serverUrl);
  expect(await firstValueFrom(EphemeralStore.observeCanJoinOtherTeams(serverUrl))).toBe(canJoin);
});
