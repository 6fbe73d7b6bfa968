/*
 * Tests how sessions begin, are renewed and end: by password with or without a second factor, by a
 * link from an e-mail and by single sign-on, as well as the secret that a server can ask for. Each
 * case runs on a fresh server and goes through `send`, touching server.state for what the requests
 * don't reach, such as the outbox, the sessions and the token lifetime. In the password and
 * renewal tests, a request for /users/me shows whether a token works.
 */
import {createHash} from 'node:crypto';

import {send, start} from '../test_client';

const LOGIN = 'POST /api/v4/users/login';

// `id` is the user's on success and the error's on refusal, and the fields besides `status` and
// `id` are sent as the body. A wrong password and an unknown name expect the same error, so the
// answer doesn't tell which accounts exist. Duc has a second factor: no code gives 400, a wrong
// one 401.
test.each([
  {login_id: 'alice', password: 'practice', status: 200, id: 'user'},
  {login_id: 'Alice@vesk.example', password: 'practice', status: 200, id: 'user'},
  {login_id: 'alice', password: 'wrong', status: 401, id: 'api.user.login.invalid_credentials_email_username'},
  {login_id: 'nobody', password: 'practice', status: 401, id: 'api.user.login.invalid_credentials_email_username'},
  {login_id: 'gone', password: 'practice', status: 401, id: 'api.user.login.inactive.app_error'},
  {login_id: 'duc', password: 'practice', status: 400, id: 'mfa.validate_token.authenticate.app_error'},
  {
    login_id: 'duc',
    password: 'practice',
    token: '000000',
    status: 401,
    id: 'api.user.check_user_mfa.bad_code.app_error',
  },
  {login_id: 'duc', password: 'practice', token: '123456', status: 200, id: 'duc'},
])('signing in as $login_id gives $status $id', async ({status, id, ...body}) => {
  const server = await start();
  server.addUser({id: 'duc', username: 'duc', mfaCode: '123456'});
  server.addUser({username: 'gone', delete_at: 1});

  const answer = await send(server, LOGIN, {body});
  expect(answer).toMatchObject({status, body: {id}});
  // Without the header this is the text "undefined", which must sign nobody in, so the same steps
  // serve both outcomes.
  const token = String(answer.headers.token);
  expect((await send(server, 'GET /api/v4/users/me', {token})).status).toBe(status === 200 ? 200 : 401);
  await send(server, 'POST /api/v4/users/logout', {token});
  expect((await send(server, 'GET /api/v4/users/me', {token})).status).toBe(401);
});

test('a link from an e-mail signs in once', async () => {
  const server = await start();
  server.addUser({id: 'guest', username: 'guest', signsInByLink: true});
  expect((await send(server, `${LOGIN}/type`, {body: {login_id: 'guest'}})).body).toMatchObject({
    auth_service: 'magic_link',
  });

  // Takes the token out of the link, as a click in the mail would. If the link has another form
  // the token is undefined and the login below fails.
  const body = {
    magic_link_token: /\/login\/one_time_link\?t=([a-z0-9]{64})$/.exec(server.state.outbox[0].link ?? '')?.[1],
  };
  expect(await send(server, LOGIN, {body})).toMatchObject({status: 200, body: {id: 'guest'}});
  expect((await send(server, LOGIN, {body})).status).toBe(401);
});

// The first row repeats what the sign-on began with. Each of the others changes one value alone,
// so the checks of verifier and state are tested separately.
test.each([
  {code_verifier: 'verifier', state: 'state', status: 200},
  {code_verifier: 'stolen', state: 'state', status: 400},
  {code_verifier: 'verifier', state: 'other', status: 400},
])('a single sign-on exchanged with $code_verifier and $state gives $status', async ({status, ...proof}) => {
  const server = await start();
  // As in PKCE, the hash of the verifier is sent ahead and the verifier itself follows only in the
  // exchange.
  const challenge = createHash('sha256').update('verifier').digest('base64url');
  const query = `redirect_to=tavrinelle-auth%3A%2F%2Fcallback&state=state&code_challenge=${challenge}`;
  const page = await send(server, `GET /oauth/openid/mobile_login?${query}`);
  // Picks Bob's link from the page. The ampersands are escaped in the attribute and must be turned
  // back before the link can be requested.
  const link = /href="([^"]+)">Bob/.exec(page.bytes.toString())?.[1].replaceAll('&#38;', '&');
  const {headers} = await send(server, `GET ${link}`);
  const login_code = /^tavrinelle-auth:\/\/callback\?login_code=(\w+)/.exec(headers.location ?? '')?.[1];

  const exchange = () => send<{token?: string}>(server, `${LOGIN}/sso/code-exchange`, {body: {login_code, ...proof}});
  const answer = await exchange();
  expect(answer.status).toBe(status);
  // Bob's id is `other`. A refused exchange must leave no session behind.
  expect(server.state.sessions.get(answer.body.token ?? '')?.user_id).toBe(status === 200 ? 'other' : undefined);
  // In the first row this shows that a code works once; the other rows repeat a wrong proof and
  // are refused again.
  expect((await exchange()).status).toBe(400);
});

test('a single sign-on leads back to no foreign page', async () => {
  // The host merely begins with "localhost", so a check of how the address starts would let it
  // through.
  const line = 'GET /login/sso/complete?user_id=user&redirect_to=http://localhost.example.com/';
  expect((await send(await start(), line)).status).toBe(400);
});

test('a server with a secret tells why it refuses', async () => {
  const server = await start();
  server.state.preauthSecret = 'sesame';
  // Ping needs no session, so the status depends on the secret alone.
  const ping = (secret: string) =>
    send(server, 'GET /api/v4/system/ping', {headers: {'X-Tavrinelle-Preauth-Secret': secret}});
  expect(await ping('wrong')).toMatchObject({status: 403, headers: {'x-reject-reason': 'pre-auth'}});
  expect((await ping('sesame')).status).toBe(200);
});

test('a token that has served its time is replaced, and both end with the session', async () => {
  const server = await start();
  // With a lifetime of 0 a token is due for replacement at once. `statuses` lifts the limit so
  // that its own requests replace nothing.
  server.state.tokenLifetime = 0;
  const old = server.tokenFor('alice');
  const statuses = async (...tokens: string[]) => {
    server.state.tokenLifetime = Infinity;
    const answers = await Promise.all(tokens.map((token) => send(server, 'GET /api/v4/users/me', {token})));
    return answers.map(({status}) => status);
  };
  const tokenAfter = async (line: string) => (await send(server, line, {token: old})).headers.token;
  // This route is expected to send no new token, even though the old one is due.
  expect(await tokenAfter('GET /api/v4/users/user/image')).toBeUndefined();
  const renewed = String(await tokenAfter('GET /api/v4/users/me'));
  // Asking again with the old token must give the same replacement, not a further one.
  expect(await tokenAfter('GET /api/v4/users/me')).toBe(renewed);
  expect(await statuses(old, renewed)).toEqual([200, 200]);
  // Logging out with the new token has to end the old one as well.
  await send(server, 'POST /api/v4/users/logout', {token: renewed});
  expect(await statuses(old, renewed)).toEqual([401, 401]);
});
