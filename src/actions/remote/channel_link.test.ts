import {signedInServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {getCurrentChannelId} from '@/database/queries/system';
import {queryMyTeams} from '@/database/queries/team';
import {testDevice} from '@/platform/testing';
import {getIntlShape} from '@/utils/intl';
import {delay} from '@/utils/promises';

import {joinIfNeededAndSwitchToChannel} from './channel_link';

test.each([
  {name: 'a joined channel', team: '_redirect', channel: 'channel', current: 'channel', teams: 1},
  {name: 'a channel of another team', team: 'second', channel: 'open', current: 'open', teams: 2},
  {name: 'a private channel, accepted', team: 'second', channel: 'secret', answer: 'Join', current: 'secret', teams: 2},
  {name: 'a private channel, declined', team: 'second', channel: 'secret', answer: 'Cancel', current: '', teams: 1},
  {name: 'an archived channel of the user', team: 'second', channel: 'old', current: 'old', teams: 2},
  {name: 'an unknown channel', team: 'second', channel: 'unknown', current: '', teams: 1},
  {name: 'an archived team', team: 'closed', channel: 'hall', current: '', teams: 1},
  {name: 'an unknown team', team: 'unknown', channel: 'open', current: '', teams: 1},
])(
  'a link to $name ends in the channel "$current", as a member of $teams teams',
  async ({team, channel, answer, current, teams}) => {
    const {serverUrl, database, server} = await signedInServer();
    testDevice.facts.setTablet(true);
    server.user('alice').roles = 'system_user system_admin';
    server.addTeam({id: 'second', name: 'second', members: ['bob']});
    server.addTeam({id: 'closed', name: 'closed', members: ['alice'], delete_at: 1});
    server.addChannel({id: 'open', name: 'open', team_id: 'second'});
    server.addChannel({id: 'hall', name: 'hall', team_id: 'closed'});
    server.addChannel({id: 'old', name: 'old', team_id: 'second', type: 'P', members: ['alice'], delete_at: 1});
    server.addChannel({id: 'secret', name: 'secret', team_id: 'second', type: 'P'});
    const onError = jest.fn();

    const opening = joinIfNeededAndSwitchToChannel(
      serverUrl,
      {name: channel},
      {name: team},
      onError,
      getIntlShape('en'),
    );
    if (answer) {
      await waitFor(() => testDevice.alerts.press(answer));
    }

    expect('error' in (await opening)).toBe(!current);
    expect(onError).toHaveBeenCalledTimes(current ? 0 : 1);
    expect(await getCurrentChannelId(database)).toBe(current);
    await waitFor(async () => expect(await queryMyTeams(database).fetchCount()).toBe(teams));
  },
);

test('a link opens a team of the user that is not stored yet, also where nobody may join', async () => {
  const {serverUrl, database, server} = await signedInServer();
  server.addTeam({id: 'second', name: 'second'});
  server.addChannel({id: 'open', name: 'open', team_id: 'second'});
  server.answerWith(403, 'POST /api/v4/teams/second/members');
  await joinIfNeededAndSwitchToChannel(serverUrl, {name: 'open'}, {name: 'second'}, jest.fn(), getIntlShape('en'));
  expect(await getCurrentChannelId(database)).toBe('open');
});

test('a link that fails leaves the user in a team that was theirs, but not stored yet', async () => {
  const {serverUrl, database, server} = await signedInServer();
  server.addTeam({id: 'second', name: 'second'});
  const onError = jest.fn();
  await joinIfNeededAndSwitchToChannel(serverUrl, {name: 'unknown'}, {name: 'second'}, onError, getIntlShape('en'));
  await delay(300);

  expect(onError).toHaveBeenCalledTimes(1);
  expect(server.requests.filter((request) => request.startsWith('DELETE'))).toEqual([]);
  expect(await queryMyTeams(database).fetchCount()).toBe(2);
});
