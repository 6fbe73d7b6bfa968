import {testRequests} from '@test/requests';

testRequests([
  [(c) => c.getCustomProfileAttributeFields(), 'GET /api/v4/custom_profile_attributes/fields'],
  [(c) => c.getCustomProfileAttributeValues('u1'), 'GET /api/v4/users/u1/custom_profile_attributes'],
  [
    (c) => c.updateCustomProfileAttributeValues({f1: ['a']}),
    'PATCH /api/v4/custom_profile_attributes/values',
    {f1: ['a']},
  ],
]);
