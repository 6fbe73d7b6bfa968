import {aPreference} from '@test/fixtures';
import {testRequests} from '@test/requests';

testRequests([
  [(c) => c.getMyPreferences(), 'GET /api/v4/users/me/preferences'],
  [(c) => c.savePreferences('u1', [aPreference()]), 'PUT /api/v4/users/u1/preferences', [aPreference()]],
  [(c) => c.deletePreferences('u1', [aPreference()]), 'POST /api/v4/users/u1/preferences/delete', [aPreference()]],
]);
