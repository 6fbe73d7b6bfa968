import {aUser} from '@test/fixtures';
import {testRequests} from '@test/requests';

testRequests([
  [(c) => c.getMe(), 'GET /api/v4/users/me'],
  [(c) => c.getUser('u1'), 'GET /api/v4/users/u1'],
  [(c) => c.getUserByUsername('ann'), 'GET /api/v4/users/username/ann'],
  [(c) => c.getUserByEmail('ann+1@site.example'), 'GET /api/v4/users/email/ann+1@site.example'],
  [(c) => c.getKnownUsers(), 'GET /api/v4/users/known'],
  [(c) => c.createUser({username: 'ann'}), 'POST /api/v4/users', {username: 'ann'}],
  [(c) => c.createUser({username: 'ann'}, 'token', 'i1'), 'POST /api/v4/users?t=token&iid=i1', {username: 'ann'}],
  [(c) => c.patchMe({nickname: 'A'}), 'PUT /api/v4/users/me/patch', {nickname: 'A'}],
  [(c) => c.patchUser({id: 'u1'}), 'PUT /api/v4/users/u1/patch', {id: 'u1'}],
  [(c) => c.updateUser(aUser({id: 'u1'})), 'PUT /api/v4/users/u1', aUser({id: 'u1'})],
  [(c) => c.demoteUserToGuest('u1'), 'POST /api/v4/users/u1/demote'],
  [(c) => c.setDefaultProfileImage('u1'), 'DELETE /api/v4/users/u1/image'],
  [(c) => c.getProfiles(0, 60, {active: true, per_page: 5}), 'GET /api/v4/users?page=0&per_page=5&active=true'],
  [
    (c) => c.getProfilesInTeam('t1', 1, 60, '', {page: 9, active: true}),
    'GET /api/v4/users?page=1&active=true&in_team=t1&per_page=60&sort=',
  ],
  [
    (c) => c.getProfilesNotInTeam('t1', true),
    'GET /api/v4/users?not_in_team=t1&page=0&per_page=60&group_constrained=true',
  ],
  [(c) => c.getProfilesWithoutTeam(), 'GET /api/v4/users?without_team=1&page=0&per_page=60'],
  [(c) => c.getProfilesInChannel('c1', {sort: 'admin'}), 'GET /api/v4/users?in_channel=c1&sort=admin'],
  [
    (c) => c.getProfilesNotInChannel('t1', 'c1', false),
    'GET /api/v4/users?in_team=t1&not_in_channel=c1&page=0&per_page=60',
  ],
  [(c) => c.getProfilesByIds(['u1']), 'POST /api/v4/users/ids', ['u1']],
  [(c) => c.getProfilesByIds(['u1'], {since: 0}), 'POST /api/v4/users/ids?since=0', ['u1']],
  [(c) => c.getProfilesByUsernames(['ann']), 'POST /api/v4/users/usernames', ['ann']],
  [(c) => c.getProfilesInGroupChannels(['c1']), 'POST /api/v4/users/group_channels', ['c1']],
  [(c) => c.autocompleteUsers('an', 't1'), 'GET /api/v4/users/autocomplete?in_team=t1&name=an&limit=25'],
  [
    (c) => c.autocompleteUsers('', 't1', 'c1', {limit: 0}),
    'GET /api/v4/users/autocomplete?in_team=t1&name=&in_channel=c1',
  ],
  [(c) => c.searchUsers('an', {team_id: 't1'}), 'POST /api/v4/users/search', {term: 'an', team_id: 't1'}],
]);
