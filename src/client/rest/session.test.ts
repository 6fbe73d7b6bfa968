import {PASSWORD} from '@chat_server/state/user';
import {clientOf, testRequests} from '@test/requests';

const noDevice = {device_id: '', voip_device_id: ''};
const noStore = {'cache-control': 'no-store'};

const practice = testRequests([
  [
    (c) => c.login('ann', 'pw'),
    'POST /api/v4/users/login',
    {...noDevice, login_id: 'ann', password: 'pw', token: ''},
    noStore,
  ],
  [
    (c) => c.login('ann', 'pw', '123', 'd1', 'v1', true),
    'POST /api/v4/users/login',
    {device_id: 'd1', voip_device_id: 'v1', login_id: 'ann', password: 'pw', token: '123', ldap_only: 'true'},
    noStore,
  ],
  [
    (c) => c.loginById('u1', 'pw'),
    'POST /api/v4/users/login',
    {...noDevice, id: 'u1', password: 'pw', token: ''},
    noStore,
  ],
  [
    (c) => c.loginByMagicLinkLogin('once'),
    'POST /api/v4/users/login',
    {...noDevice, magic_link_token: 'once'},
    noStore,
  ],
  [(c) => c.loginByIntune('access'), 'POST /oauth/intune', {...noDevice, access_token: 'access'}, noStore],
  [
    (c) => c.exchangeSsoLoginCode('code', 'verifier', 'state'),
    'POST /api/v4/users/login/sso/code-exchange',
    {login_code: 'code', code_verifier: 'verifier', state: 'state'},
    noStore,
  ],
  [(c) => c.getUserLoginType('ann'), 'POST /api/v4/users/login/type', {login_id: 'ann'}],
  [(c) => c.checkUserMfa('ann'), 'POST /api/v4/users/mfa', {login_id: 'ann'}, noStore],
  [
    (c) => c.sendPasswordResetEmail('ann@site.example'),
    'POST /api/v4/users/password/reset/send',
    {email: 'ann@site.example'},
  ],
  [(c) => c.getSessions('me'), 'GET /api/v4/users/me/sessions', undefined, noStore],
  [
    (c) => c.setExtraSessionProps('d1', false),
    'PUT /api/v4/users/sessions/device',
    {device_id: 'd1', device_notification_disabled: 'false', mobile_version: ''},
  ],
  [
    (c) => c.setExtraSessionProps('d1', true, '1.0', 'v1'),
    'PUT /api/v4/users/sessions/device',
    {device_id: 'd1', device_notification_disabled: 'true', mobile_version: '1.0', voip_device_id: 'v1'},
  ],
  [(c) => c.getSessionAttributesManifest(), 'GET /api/v4/users/sessions/attributes/manifest'],
  [(c) => c.logout(), 'POST /api/v4/users/logout'],
]);

test('a sign-in gives the user and leaves the client signed in; a wrong password is told by its id', async () => {
  const client = clientOf(practice.server.url);
  await expect(client.login('alice', 'wrong')).rejects.toMatchObject({
    status_code: 401,
    server_error_id: 'api.user.login.invalid_credentials_email_username',
  });
  expect(await client.login('alice', PASSWORD)).toMatchObject({id: 'user'});
  expect(await client.getMe()).toMatchObject({id: 'user'});
});

test('an answer without a token signs nobody in', async () => {
  const client = clientOf(practice.server.url);
  practice.server.answerWith(200, '/users/login', {times: 1, body: {id: 'user'}});
  await expect(client.login('alice', PASSWORD)).rejects.toThrow('invalid response');
});
