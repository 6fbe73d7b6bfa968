import {renderInApp} from '@test/render';
import {unknownServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';

import {NetworkManager} from '@/client/network_manager';
import {testDevice} from '@/platform/testing';

import {LoginOptions} from '.';

async function openLogin(settings: Record<string, string>) {
  const server = await unknownServer();
  await NetworkManager.createClient(server.url);
  renderInApp(
    <LoginOptions serverUrl={server.url} serverDisplayName='Practice' config={{...server.state.config, ...settings}} />,
  );
  return server;
}

function submitLoginId(loginId: string) {
  fireEvent.changeText(screen.getByTestId('login_form.username.input'), loginId);
  fireEvent.press(screen.getByRole('button', {name: 'Log In'}));
}

const ONLY_LDAP = {EnableLdap: 'true', EnableSignInWithEmail: 'false', EnableSignInWithUsername: 'false'};

test.each([
  [{EnableLdap: 'true'}, 'Email, Username or AD/LDAP Username', true],
  [{...ONLY_LDAP, LdapLoginFieldName: 'Badge'}, 'Badge', false],
  [{PasswordEnableForgotLink: 'false'}, 'Email or Username', false],
])('with %j the form names its server and asks for "%s"', async (settings, label, offersReset) => {
  const {url} = await openLogin(settings);
  expect(screen.getByText(new URL(url).host)).toBeTruthy();
  expect(screen.getByLabelText(label)).toBeTruthy();
  expect(Boolean(screen.queryByText('Forgot your password?'))).toBe(offersReset);
});

test.each([
  [false, 'We sent you a link to login'],
  [true, 'This account is deactivated'],
])('a guest who is deactivated (%s) reads "%s"', async (is_deactivated, text) => {
  const server = await openLogin({EnableGuestMagicLink: 'true'});
  server.answerWith(200, undefined, {body: {auth_service: 'magic_link', is_deactivated}});
  submitLoginId('guest');
  expect(await screen.findByText(text)).toBeTruthy();
});

test('the password field shows once the account is known to have one, and goes with that login id', async () => {
  await openLogin({EnableGuestMagicLink: 'true'});
  submitLoginId('alice');
  fireEvent.changeText(await screen.findByLabelText('Password'), 'practice');

  submitLoginId('bob');
  expect(screen.queryByLabelText('Password')).toBeNull();
  expect((await screen.findByLabelText('Password')).props.value).toBe('');
});

test.each([
  [{}, 1],
  [{serverUrl: 'https://firm.example'}, 0],
])('on a device managed by %j, another server has %i buttons for the staff login', async (managed, count) => {
  testDevice.gates.setManagedConfig(managed);
  await openLogin({});
  expect(screen.queryAllByText('Log in with VESK Staff')).toHaveLength(count);
});
