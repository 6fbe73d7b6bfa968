import {answerAlert} from '@test/alerts';
import {renderInApp} from '@test/render';
import {unknownServer} from '@test/signed_in_server';
import {screen} from '@testing-library/react-native';

import {NetworkManager} from '@/client/network_manager';
import {getServerCredentials} from '@/database/credentials';
import {testDevice} from '@/platform/testing';

import {SSO} from '.';

test('a sign-on that cannot reach the server says so in plain words', async () => {
  const server = await unknownServer();
  await NetworkManager.createClient(server.url);
  server.drop();
  testDevice.links.answerNextSignIn((_url, redirectUrl) => `${redirectUrl}?login_code=code`);
  renderInApp(<SSO ssoType='SAML' serverUrl={server.url} serverDisplayName='Practice' config={server.state.config} />);

  await screen.findByText('Sign in error');
  expect(screen.getByText("Couldn't reach the server. Check your connection and try again.")).toBeTruthy();
});

test('a session that any page could have slipped in is taken only for the right account', async () => {
  const server = await unknownServer();
  await NetworkManager.createClient(server.url);
  const token = server.tokenFor('bob');
  testDevice.links.answerNextSignIn((_url, redirectUrl) => `${redirectUrl}?QXAUTHTOKEN=${token}&QXCSRF=c`);
  renderInApp(<SSO ssoType='SAML' serverUrl={server.url} serverDisplayName='Practice' config={server.state.config} />);

  expect((await answerAlert('Cancel')).message).toContain('Is @bob your account?');
  await screen.findByText('Sign in error');
  expect(await getServerCredentials(server.url)).toBeUndefined();
});
