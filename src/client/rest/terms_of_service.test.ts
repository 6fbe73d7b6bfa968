import {testRequests} from '@test/requests';

testRequests([
  [(c) => c.getTermsOfService(), 'GET /api/v4/terms_of_service'],
  [
    (c) => c.updateMyTermsOfServiceStatus('tos1', true),
    'POST /api/v4/users/me/terms_of_service',
    {termsOfServiceId: 'tos1', accepted: true},
  ],
]);
