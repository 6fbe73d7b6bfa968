import {signedInServer} from '@test/signed_in_server';

import {addChannelToTeamHistory} from '@/actions/local/team_history';
import {getCurrentChannel} from '@/database/queries/channel';
import {getCommonSystemValues, getCurrentTeamId, getTeamHistory} from '@/database/queries/system';
import {queryMyTeams} from '@/database/queries/team';
import {testDevice} from '@/platform/testing';

import {switchToChannelById} from './channel_switch';
import {handleKickFromTeam, handleTeamChange, removeCurrentUserFromTeam} from './team_switch';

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
  {isTablet: false, lastOpen: 'far', opened: undefined},
  {isTablet: true, lastOpen: 'far', opened: 'far'},
  {isTablet: true, lastOpen: 'global_drafts', opened: undefined},
  {isTablet: true, lastOpen: 'participant_tactoras', opened: undefined},
  {isTablet: true, lastOpen: 'lost channel', opened: 'town-square'},
])(
  'a team last left at $lastOpen opens with the channel $opened (tablet: $isTablet)',
  async ({isTablet, lastOpen, opened}) => {
    const {serverUrl, database, operator} = await serverWithTwoTeams();
    testDevice.facts.setTablet(isTablet);
    await addChannelToTeamHistory(operator, 'second', lastOpen, {prepareRecordsOnly: false});

    await handleTeamChange(serverUrl, 'second');

    const channel = await getCurrentChannel(database);
    expect([await getCurrentTeamId(database), channel?.name]).toEqual(['second', opened]);
    expect(await getTeamHistory(database)).toEqual(['second']);
  },
);

test('a channel that is chosen while a team opens leaves no pane empty', async () => {
  const {serverUrl, database} = await serverWithTwoTeams();
  testDevice.facts.setTablet(true);
  for (let head = 0; head < 120; head += 10) {
    await switchToChannelById(serverUrl, 'channel');
    const entering = handleTeamChange(serverUrl, 'second');
    for (let step = 0; step < head; step++) {
      await Promise.resolve();
    }
    await Promise.all([entering, switchToChannelById(serverUrl, 'town-square')]);
    expect(await getCurrentChannel(database)).toBeDefined();
  }
});

test.each([
  {lost: 'team', current: 'second'},
  {lost: 'second', current: 'team'},
])('losing $lost leaves the user in $current', async ({lost, current}) => {
  const {serverUrl, database} = await serverWithTwoTeams();
  await handleKickFromTeam(serverUrl, lost);
  expect(await getCurrentTeamId(database)).toBe(current);
});

test.each([
  {status: 200, teams: 1},
  {status: 403, teams: 2},
])('leaving a team, answered with $status, leaves $teams teams stored', async ({status, teams}) => {
  const {serverUrl, database, server} = await serverWithTwoTeams();
  server.answerWith(status);
  expect('error' in (await removeCurrentUserFromTeam(serverUrl, 'second'))).toBe(status !== 200);
  expect(await queryMyTeams(database).fetchCount()).toBe(teams);
});

test('whoever leaves the current team lands in another one, without waiting for an event', async () => {
  const {serverUrl, database} = await serverWithTwoTeams();
  await removeCurrentUserFromTeam(serverUrl, 'team');
  expect(await getCommonSystemValues(database)).toMatchObject({currentTeamId: 'second', currentChannelId: ''});
});
