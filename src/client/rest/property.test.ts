import {testRequests} from '@test/requests';

const practice = testRequests([
  [
    (c) => c.getPropertyFields('g', 'channel', 'system'),
    'GET /api/v4/properties/groups/g/channel/fields?target_type=system',
  ],
  [
    (c) => c.getPropertyFields('g', 'system', 'system', ''),
    'GET /api/v4/properties/groups/g/system/fields?target_type=system&target_id=',
  ],
  [
    (c) => c.searchPropertyFields('g', {object_types: ['channel'], target_type: 'system'}),
    'POST /api/v4/properties/groups/g/fields/search',
    {object_types: ['channel'], target_type: 'system'},
  ],
  [(c) => c.getPropertyValues('g', 'channel', 'c1'), 'GET /api/v4/properties/groups/g/channel/values/c1'],
  [(c) => c.getSystemPropertyValues('g'), 'GET /api/v4/properties/groups/g/system/values'],
]);

test('null counts as an empty list', async () => {
  practice.server.answerWith(200, 'properties', {body: null});
  expect(await practice.client.getSystemPropertyValues('g')).toEqual([]);
});
