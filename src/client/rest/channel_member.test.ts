import {testRequests} from '@test/requests';

testRequests([
  [(c) => c.getAllMyChannelMembersFromAllTeams(1, 200), 'GET /api/v4/users/me/channel_members?page=1&per_page=200'],
  [(c) => c.getMyChannelMembers('t1'), 'GET /api/v4/users/me/teams/t1/channels/members'],
  [(c) => c.getMyChannelMember('c1'), 'GET /api/v4/channels/c1/members/me'],
  [(c) => c.getChannelMembers('c1'), 'GET /api/v4/channels/c1/members?page=0&per_page=60'],
  [(c) => c.getMemberInChannel('c1', 'u1'), 'GET /api/v4/channels/c1/members/u1'],
  [(c) => c.getChannelMembersByIds('c1', ['u1']), 'POST /api/v4/channels/c1/members/ids', ['u1']],
  [
    (c) => c.getChannelMemberCountsByGroup('c1', true),
    'GET /api/v4/channels/c1/member_counts_by_group?include_timezones=true',
  ],
  [
    (c) => c.addToChannel('u1', 'c1'),
    'POST /api/v4/channels/c1/members',
    {user_id: 'u1', channel_id: 'c1', post_root_id: ''},
  ],
  [(c) => c.removeFromChannel('u1', 'c1'), 'DELETE /api/v4/channels/c1/members/u1'],
  [
    (c) => c.updateChannelNotifyProps({channel_id: 'c1', user_id: 'u1', push: 'all'}),
    'PUT /api/v4/channels/c1/members/u1/notify_props',
    {channel_id: 'c1', user_id: 'u1', push: 'all'},
  ],
  [
    (c) => c.updateChannelMemberSchemeRoles('c1', 'u1', true, false),
    'PUT /api/v4/channels/c1/members/u1/schemeRoles',
    {scheme_user: true, scheme_admin: false},
  ],
  [
    (c) => c.setMyChannelAutotranslation('c1', true),
    'PUT /api/v4/channels/c1/members/me/autotranslation',
    {autotranslation_disabled: false},
  ],
  [
    (c) => c.viewMyChannel('c1'),
    'POST /api/v4/channels/members/me/view',
    {channel_id: 'c1', collapsed_threads_supported: true},
  ],
]);
