import {testRequests} from '@test/requests';

testRequests([
  [(c) => c.getScheduledPostsForTeam('t1'), 'GET /api/v4/posts/scheduled/team/t1?includeDirectChannels=false'],
  [
    (c) => c.createScheduledPost({message: 'hi'}),
    'POST /api/v4/posts/schedule',
    {message: 'hi'},
    {'connection-id': undefined},
  ],
  [
    (c) => c.updateScheduledPost({id: 's1'}, 'line'),
    'PUT /api/v4/posts/schedule/s1',
    {id: 's1'},
    {'connection-id': 'line'},
  ],
  [
    (c) => c.deleteScheduledPost('s1', 'line'),
    'DELETE /api/v4/posts/schedule/s1',
    undefined,
    {'connection-id': 'line'},
  ],
]);
