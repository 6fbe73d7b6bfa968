import {signedInServer} from '@test/signed_in_server';

import {addChannelToTeamHistory} from '@/actions/local/team_history';
import {getCommonSystemValues, getCurrentTeamId, getTeamHistory} from '@/database/queries/system';
import {queryMyTeams} from '@/database/queries/team';
import {testDevice} from '@/platform/testing';

import {handleKickFromTeam, handleTeamChange, removeUserFromTeam} from './team_switch';

function serverWithTwoTeams() {
  return signedInServer({
    currentChannelId: 'channel',
    prepare: (server) => {
      server.addTeam({id: 'second', name: 'second', admins: ['alice']});
      server.addChannel({id: 'far', name: 'far', team_id: 'second'});
    },
  });
}

test.each([
  {isTablet: false, lastOpen: 'far', currentChannelId: ''},
  {isTablet: true, lastOpen: 'far', currentChannelId: 'far'},
  {isTablet: true, lastOpen: 'global_drafts', currentChannelId: ''},
  {isTablet: true, lastOpen: 'participant_tactoras', currentChannelId: ''},
  {isTablet: true, lastOpen: 'lost channel', currentChannelId: ''},
])(
  'a team last left at $lastOpen opens with the channel "$currentChannelId" (tablet: $isTablet)',
  async ({isTablet, lastOpen, currentChannelId}) => {
    const {serverUrl, database, operator} = await serverWithTwoTeams();
    testDevice.facts.setTablet(isTablet);
    await addChannelToTeamHistory(operator, 'second', lastOpen, {prepareRecordsOnly: false});

    await handleTeamChange(serverUrl, 'second');

    expect(await getCommonSystemValues(database)).toMatchObject({currentTeamId: 'second', currentChannelId});
    expect(await getTeamHistory(database)).toEqual(['second']);
  },
);

test.each([
  {lost: 'team', current: 'second'},
  {lost: 'second', current: 'team'},
])('losing $lost leaves the user in $current', async ({lost, current}) => {
  const {serverUrl, database} = await serverWithTwoTeams();
  await handleKickFromTeam(serverUrl, lost);
  expect(await getCurrentTeamId(database)).toBe(current);
});

test.each([
  {userId: 'user', status: 200, teams: 1},
  {userId: 'user', status: 403, teams: 2},
  {userId: 'other', status: 200, teams: 2},
])('removing $userId, answered with $status, leaves $teams teams stored', async ({userId, status, teams}) => {
  const {serverUrl, database, server} = await serverWithTwoTeams();
  server.answerWith(status);
  expect('error' in (await removeUserFromTeam(serverUrl, 'second', userId))).toBe(status !== 200);
  expect(await queryMyTeams(database).fetchCount()).toBe(teams);
});

test('who leaves the current team lands in another one, without waiting for an event', async () => {
  const {serverUrl, database} = await serverWithTwoTeams();
  await removeUserFromTeam(serverUrl, 'team', 'user');
  expect(await getCommonSystemValues(database)).toMatchObject({currentTeamId: 'second', currentChannelId: ''});
});
