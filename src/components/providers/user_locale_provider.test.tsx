import {signedInServer} from '@test/signed_in_server';
import {act, render, screen, waitFor} from '@testing-library/react-native';
import {Text} from 'react-native';

import {NetworkManager} from '@/client/network_manager';
import {getCurrentUser} from '@/database/queries/user';

import {UserLocaleProvider} from './user_locale_provider';

test("the server is asked in the user's language, also after a change and by a client made later", async () => {
  const {serverUrl, database} = await signedInServer();
  const language = () => NetworkManager.getClient(serverUrl).getRequestHeaders('GET')['Accept-Language'];
  const choose = async (locale: string) => {
    const user = await getCurrentUser(database);
    await act(async () =>
      user?.update((row) => {
        row.locale = locale;
      }),
    );
  };
  await choose('vi');
  render(
    <UserLocaleProvider serverUrl={serverUrl} database={database}>
      {null}
    </UserLocaleProvider>,
  );
  await waitFor(() => expect(language()).toBe('vi'));
  await choose('de');
  await waitFor(() => expect(language()).toBe('de'));
  await NetworkManager.createClient(serverUrl);
  expect(language()).toBe('de');
});

test('a time zone that is no text keeps nobody out', async () => {
  const timezone = {useAutomaticTimezone: 'false', automaticTimezone: '', manualTimezone: 7 as never};
  const {serverUrl, database} = await signedInServer({
    prepare: ({state}) => Object.assign(state.users.require('user'), {timezone}),
  });
  render(
    <UserLocaleProvider serverUrl={serverUrl} database={database}>
      <Text>Welcome</Text>
    </UserLocaleProvider>,
  );
  await screen.findByText('Welcome');
});
