import {aTeam} from '@test/fixtures';
import {testRequests} from '@test/requests';

testRequests([
  [(c) => c.getTeams(), 'GET /api/v4/teams?page=0&per_page=60&include_total_count=false'],
  [(c) => c.getTeam('t1'), 'GET /api/v4/teams/t1'],
  [(c) => c.getTeamByName('crew'), 'GET /api/v4/teams/name/crew'],
  [(c) => c.getMyTeams(), 'GET /api/v4/users/me/teams'],
  [(c) => c.getTeamsForUser('u1'), 'GET /api/v4/users/u1/teams'],
  [(c) => c.getTeamStats('t1'), 'GET /api/v4/teams/t1/stats'],
  [(c) => c.createTeam({name: 'crew'}), 'POST /api/v4/teams', {name: 'crew'}],
  [(c) => c.updateTeam(aTeam({id: 't1'})), 'PUT /api/v4/teams/t1', aTeam({id: 't1'})],
  [(c) => c.patchTeam({id: 't1'}), 'PUT /api/v4/teams/t1/patch', {id: 't1'}],
  [(c) => c.deleteTeam('t1'), 'DELETE /api/v4/teams/t1'],
  [(c) => c.getMyTeamMembers(), 'GET /api/v4/users/me/teams/members'],
  [(c) => c.getTeamMembers('t1'), 'GET /api/v4/teams/t1/members?page=0&per_page=60'],
  [(c) => c.getTeamMember('t1', 'u1'), 'GET /api/v4/teams/t1/members/u1'],
  [(c) => c.getTeamMembersByIds('t1', ['u1']), 'POST /api/v4/teams/t1/members/ids', ['u1']],
  [(c) => c.addToTeam('t1', 'u1'), 'POST /api/v4/teams/t1/members', {user_id: 'u1', team_id: 't1'}],
  [(c) => c.joinTeam('i1'), 'POST /api/v4/teams/members/invite?invite_id=i1'],
  [(c) => c.removeFromTeam('t1', 'u1'), 'DELETE /api/v4/teams/t1/members/u1'],
  [
    (c) => c.addUsersToTeamGracefully('t1', ['u1']),
    'POST /api/v4/teams/t1/members/batch?graceful=true',
    [{team_id: 't1', user_id: 'u1'}],
  ],
  [
    (c) => c.sendEmailInvitesToTeamGracefully('t1', ['a@b']),
    'POST /api/v4/teams/t1/invite/email?graceful=true',
    ['a@b'],
  ],
  [
    (c) => c.sendGuestEmailInvitesToTeamGracefully('t1', ['a@b'], ['c1']),
    'POST /api/v4/teams/t1/invite-guests/email?graceful=true',
    {message: '', emails: ['a@b'], channels: ['c1']},
  ],
  [
    (c) => c.sendGuestEmailInvitesToTeamGracefully('t1', [], [], 'Hi', true),
    'POST /api/v4/teams/t1/invite-guests/email?graceful=true&guest_magic_link=true',
    {message: 'Hi', emails: [], channels: []},
  ],
]);
