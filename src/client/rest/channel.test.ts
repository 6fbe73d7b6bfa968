import {aChannel} from '@test/fixtures';
import {testRequests} from '@test/requests';

testRequests([
  [
    (c) => c.getAllChannels(),
    'GET /api/v4/channels?page=0&per_page=60&not_associated_to_group=&exclude_default_channels=false&include_total_count=false',
  ],
  [
    (c) => c.getAllChannelsFromAllTeams(0, false),
    'GET /api/v4/users/me/channels?last_delete_at=0&include_deleted=false',
  ],
  [
    (c) => c.getMyChannels('t1', {includeDeleted: true, lastDeleteAt: 17}),
    'GET /api/v4/users/me/teams/t1/channels?include_deleted=true&last_delete_at=17',
  ],
  [(c) => c.getChannel('c1', 'Login'), 'GET /api/v4/channels/c1'],
  [(c) => c.getChannelByName('t1', 'news'), 'GET /api/v4/teams/t1/channels/name/news?include_deleted=false'],
  [
    (c) => c.getChannelByNameAndTeamName('crew', 'news'),
    'GET /api/v4/teams/name/crew/channels/name/news?include_deleted=false',
  ],
  [(c) => c.getChannels('t1'), 'GET /api/v4/teams/t1/channels?page=0&per_page=60'],
  [(c) => c.getArchivedChannels('t1', 2, 5), 'GET /api/v4/teams/t1/channels/deleted?page=2&per_page=5'],
  [(c) => c.getChannelStats('c1'), 'GET /api/v4/channels/c1/stats'],
  [(c) => c.getChannelTimezones('c1'), 'GET /api/v4/channels/c1/timezones'],
  [(c) => c.getChannelAccessControlAttributes('c1'), 'GET /api/v4/channels/c1/access_control/attributes'],
  [(c) => c.getGroupMessageMembersCommonTeams('c1'), 'GET /api/v4/channels/c1/common_teams'],
  [(c) => c.createChannel({team_id: 't1', name: 'news'}), 'POST /api/v4/channels', {team_id: 't1', name: 'news'}],
  [(c) => c.createDirectChannel(['u1', 'u2']), 'POST /api/v4/channels/direct', ['u1', 'u2']],
  [(c) => c.createGroupChannel(['u1', 'u2', 'u3']), 'POST /api/v4/channels/group', ['u1', 'u2', 'u3']],
  [(c) => c.deleteChannel('c1'), 'DELETE /api/v4/channels/c1'],
  [(c) => c.unarchiveChannel('c1'), 'POST /api/v4/channels/c1/restore'],
  [(c) => c.updateChannel(aChannel({id: 'c1'})), 'PUT /api/v4/channels/c1', aChannel({id: 'c1'})],
  [(c) => c.convertChannelToPrivate('c1'), 'PUT /api/v4/channels/c1/privacy', {privacy: 'P'}],
  [(c) => c.setChannelAutotranslation('c1', true), 'PUT /api/v4/channels/c1/patch', {autotranslation: true}],
  [
    (c) => c.convertGroupMessageToPrivateChannel('c1', 't1', 'News', 'news'),
    'POST /api/v4/channels/c1/convert_to_channel?team-id=t1',
    {channel_id: 'c1', team_id: 't1', display_name: 'News', name: 'news'},
  ],
  [(c) => c.autocompleteChannels('t1', 'a b&c'), 'GET /api/v4/teams/t1/channels/autocomplete?name=a%20b%26c'],
  [(c) => c.autocompleteChannelsForSearch('t1', ''), 'GET /api/v4/teams/t1/channels/search_autocomplete?name='],
  [(c) => c.searchChannels('t1', 'ne'), 'POST /api/v4/teams/t1/channels/search', {term: 'ne'}],
  [(c) => c.searchArchivedChannels('t1', 'ne'), 'POST /api/v4/teams/t1/channels/search_archived', {term: 'ne'}],
  [
    (c) => c.searchAllChannels('ne', ['t1'], true),
    'POST /api/v4/channels/search?include_deleted=false&system_console=false&exclude_default_channels=false',
    {
      term: 'ne',
      team_ids: ['t1'],
      deleted: true,
      exclude_default_channels: true,
      exclude_group_constrained: true,
      public: true,
      private: false,
    },
  ],
]);
