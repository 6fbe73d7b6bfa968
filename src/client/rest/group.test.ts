import {testRequests} from '@test/requests';

testRequests([
  [
    (c) => c.getGroups(),
    'GET /api/v4/groups?q=&filter_allow_reference=true&page=0&per_page=60&since=0&include_member_count=false',
  ],
  [
    (c) => c.getGroups({query: 'de', filterAllowReference: false, perPage: 5, includeMemberCount: true}),
    'GET /api/v4/groups?q=de&filter_allow_reference=false&page=0&per_page=5&since=0&include_member_count=true',
  ],
  [
    (c) => c.getAllGroupsAssociatedToChannel('c1'),
    'GET /api/v4/channels/c1/groups?paginate=false&filter_allow_reference=false&include_member_count=true',
  ],
  [
    (c) => c.getAllGroupsAssociatedToTeam('t1'),
    'GET /api/v4/teams/t1/groups?paginate=false&filter_allow_reference=false',
  ],
  [
    (c) => c.getAllGroupsAssociatedToMembership('u1'),
    'GET /api/v4/users/u1/groups?paginate=false&filter_allow_reference=false',
  ],
]);
