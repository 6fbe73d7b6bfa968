import {testRequests} from '@test/requests';

testRequests([
  [(c) => c.getStatusesByIds(['u1']), 'POST /api/v4/users/status/ids', ['u1']],
  [(c) => c.getStatus('u1'), 'GET /api/v4/users/u1/status'],
  [
    (c) => c.updateStatus({user_id: 'u1', status: 'away'}),
    'PUT /api/v4/users/u1/status',
    {user_id: 'u1', status: 'away'},
  ],
  [(c) => c.updateCustomStatus({text: 'Lunch'}), 'PUT /api/v4/users/me/status/custom', {text: 'Lunch'}],
  [(c) => c.unsetCustomStatus(), 'DELETE /api/v4/users/me/status/custom'],
  [
    (c) => c.removeRecentCustomStatus({text: 'Lunch'}),
    'POST /api/v4/users/me/status/custom/recent/delete',
    {text: 'Lunch'},
  ],
]);
