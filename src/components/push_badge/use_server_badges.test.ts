import {signedInServer} from '@test/signed_in_server';
import {act, renderHook, waitFor} from '@testing-library/react-native';

import {DatabaseManager} from '@/database/manager';
import {getMyChannel} from '@/database/queries/channel';

import {useServerBadges} from './use_server_badges';

test("the badge follows a server's new database when the one before is wiped", async () => {
  const {serverUrl, database} = await signedInServer();
  const myChannel = await getMyChannel(database, 'channel');
  await myChannel?.update((row) => (row.mentionsCount = 3));
  const {result} = renderHook(() => useServerBadges());
  await waitFor(() => expect(result.current.mentions).toBe(3));

  await act(() => DatabaseManager.wipeServerData(serverUrl));

  await waitFor(() => expect(result.current.mentions).toBe(0));
});
