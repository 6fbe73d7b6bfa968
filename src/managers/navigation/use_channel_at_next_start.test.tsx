import {eventually} from '@test/eventually';
import {signedInServer} from '@test/signed_in_server';
import {renderHook} from '@testing-library/react-native';

import {getLastViewedChannelIdAndServer} from '@/database/queries/global';
import {delay} from '@/utils/promises';

import {useChannelAtNextStart} from './use_channel_at_next_start';

test('a channel opens at the next start also if it has moved from beside the list to a page of its own', async () => {
  await signedInServer();
  const stored = async () => (await getLastViewedChannelIdAndServer())?.channel_id;
  const pane = renderHook(() => useChannelAtNextStart('channel'));
  const page = renderHook(() => useChannelAtNextStart('channel'));
  pane.unmount();
  await delay(50);
  expect(await stored()).toBe('channel');
  page.unmount();
  await eventually(async () => expect(await stored()).toBeUndefined());
});
