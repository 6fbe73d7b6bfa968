import {buildLoginUrl, readCallback} from './web_login';

const SERVER = 'https://firm.example';

test('the login address of SAML carries state and challenge, but not the verifier', () => {
  expect(buildLoginUrl(SERVER, 'SAML', {codeVerifier: 'secret', codeChallenge: 'c', state: 's', method: 'S256'})).toBe(
    `${SERVER}/login/sso/saml?action=mobile&redirect_to=tavrinelle-auth%3A%2F%2Fcallback&state=s&code_challenge=c&code_challenge_method=S256`,
  );
});

test.each([
  ['login_code=l&QXAUTHTOKEN=t&QXCSRF=c', {kind: 'code', loginCode: 'l'}],
  ['QXAUTHTOKEN=t&QXCSRF=c&state=s', {kind: 'session', token: 't', csrf: 'c', isProven: true}],
  ['QXAUTHTOKEN=t&QXCSRF=c', {kind: 'session', token: 't', csrf: 'c', isProven: false}],
  ['QXAUTHTOKEN=t', {kind: 'failed'}],
  ['QXAUTHTOKEN=t&QXCSRF=c&state=forged', {kind: 'failed'}],
  ['login_code=l&srv=http%3A%2F%2Ffirm.example%2F', {kind: 'code', loginCode: 'l'}],
  ['login_code=l&srv=https%3A%2F%2Fother.example', {kind: 'otherServer'}],
])('the callback %s is read as %j', (query, reading) => {
  expect(readCallback(`tavrinelle-auth://callback?${query}`, SERVER, 's')).toEqual(reading);
});
