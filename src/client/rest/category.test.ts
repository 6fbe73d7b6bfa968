import {aCategory} from '@test/fixtures';
import {testRequests} from '@test/requests';

testRequests([
  [(c) => c.getCategories('me', 't1'), 'GET /api/v4/users/me/teams/t1/channels/categories'],
  [(c) => c.getCategoriesOrder('me', 't1'), 'GET /api/v4/users/me/teams/t1/channels/categories/order'],
  [(c) => c.getCategory('me', 't1', 'k1'), 'GET /api/v4/users/me/teams/t1/channels/categories/k1'],
  [
    (c) => c.updateChannelCategories('me', 't1', [aCategory()]),
    'PUT /api/v4/users/me/teams/t1/channels/categories',
    [aCategory()],
  ],
  [(c) => c.getManagedCategories('t1'), 'GET /api/v4/teams/t1/channels/managed_categories'],
]);
