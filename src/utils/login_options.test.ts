import {loginOptions} from './login_options';

test.each([
  {
    config: {EnableSignUpWithGitLab: 'true', EnableSignInWithEmail: 'false'},
    hasLoginForm: false,
    enabledSSOs: ['GITLAB'],
  },
  {config: {EnableLdap: 'true'}, hasLoginForm: true, enabledSSOs: []},
  {config: {EnableSignUpWithOpenId: 'true', EnableSaml: 'true'}, hasLoginForm: false, enabledSSOs: ['SAML', 'OPENID']},
])('the ways into a server with $config', ({config, ...expected}) => {
  expect(loginOptions(config)).toMatchObject(expected);
});
