import {testRequests} from '@test/requests';

testRequests([
  [
    (c) => c.getThreads('u1', 't1'),
    'GET /api/v4/users/u1/teams/t1/threads?extended=true&before=&after=&deleted=false&unread=false&since=0&totalsOnly=false&excludeDirect=false&pageSize=60',
  ],
  [
    (c) =>
      c.getThreads('u1', 't1', {
        before: 'p1',
        perPage: 5,
        deleted: true,
        since: 17,
        serverVersion: '6.0.0',
        excludeDirect: true,
      }),
    'GET /api/v4/users/u1/teams/t1/threads?extended=true&before=p1&after=&deleted=true&unread=false&since=17&totalsOnly=false&excludeDirect=true&per_page=5',
  ],
  [(c) => c.getThread('me', 't1', 'p1'), 'GET /api/v4/users/me/teams/t1/threads/p1?extended=true'],
  [(c) => c.markThreadAsRead('me', 't1', 'p1', 17), 'PUT /api/v4/users/me/teams/t1/threads/p1/read/17', {}],
  [(c) => c.markThreadAsUnread('me', 't1', 'p1', 'p2'), 'POST /api/v4/users/me/teams/t1/threads/p1/set_unread/p2'],
  [(c) => c.updateTeamThreadsAsRead('me', 't1'), 'PUT /api/v4/users/me/teams/t1/threads/read', {}],
  [(c) => c.updateThreadFollow('me', 't1', 'p1', true), 'PUT /api/v4/users/me/teams/t1/threads/p1/following', {}],
  [(c) => c.updateThreadFollow('me', 't1', 'p1', false), 'DELETE /api/v4/users/me/teams/t1/threads/p1/following', {}],
]);
