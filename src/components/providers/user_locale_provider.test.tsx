import {signedInServer} from '@test/signed_in_server';
import {act, render, waitFor} from '@testing-library/react-native';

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
