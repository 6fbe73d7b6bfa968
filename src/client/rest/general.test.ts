import {testRequests} from '@test/requests';

const report = {
  version: '0.1.0',
  labels: {platform: 'android', agent: 'app'},
  start: 1,
  end: 2,
  counters: [],
  histograms: [],
};

const practice = testRequests([
  [(c) => c.ping(), /^GET \/api\/v4\/system\/ping\?time=\d{13}$/],
  [(c) => c.ping('d:1&2'), /^GET \/api\/v4\/system\/ping\?time=\d{13}&device_id=d:1%262$/],
  [(c) => c.getClientConfigOld(), 'GET /api/v4/config/client?format=old'],
  [(c) => c.getClientLicenseOld(), 'GET /api/v4/license/client?format=old'],
  [(c) => c.getTimezones(), 'GET /api/v4/system/timezones'],
  [(c) => c.getGlobalDataRetentionPolicy(), 'GET /api/v4/data_retention/policy'],
  [(c) => c.getTeamDataRetentionPolicies('me'), 'GET /api/v4/users/me/data_retention/team_policies?page=0&per_page=60'],
  [
    (c) => c.getChannelDataRetentionPolicies('me', 1),
    'GET /api/v4/users/me/data_retention/channel_policies?page=1&per_page=60',
  ],
  [(c) => c.getRolesByNames(['system_user']), 'POST /api/v4/roles/names', ['system_user']],
  [
    (c) => c.getRedirectLocation('https://a.example/?b'),
    'GET /api/v4/redirect_location?url=https%3A%2F%2Fa.example%2F%3Fb',
  ],
  [(c) => c.sendPerformanceReport(report), 'POST /api/v4/client_perf', report],
]);

test('a ping gives the whole answer, and a refused one tells why', async () => {
  expect(await practice.client.ping()).toMatchObject({ok: true, code: 200, data: {status: 'OK'}});
  practice.server.answerWith(403, 'ping', {headers: {'X-Reject-Reason': 'pre-auth'}});
  await expect(practice.client.ping()).rejects.toMatchObject({headers: {'x-reject-reason': 'pre-auth'}});
});

test('an empty address and a log line are never sent', async () => {
  expect(await practice.client.getRedirectLocation('')).toBeUndefined();
  await expect(practice.client.logClientError('Broken')).rejects.toMatchObject({message: 'Logging disabled.'});
  expect(practice.server.requests).toEqual([]);
});
