/*
 * Mounts the hook twice for one channel and closes the two views in either order: the stored
 * channel must outlast the first closing and go with the second.
 */
import {eventually} from '@test/eventually';
import {signedInServer} from '@test/signed_in_server';
import {renderHook} from '@testing-library/react-native';

import {getLastViewedChannelIdAndServer} from '@/database/queries/global';
import {delay} from '@/utils/promises';

import {useChannelAtNextStart} from './use_channel_at_next_start';

test.each([
  {closesFirst: 'older', name: 'it moves from beside the list to a page of its own'},
  {closesFirst: 'newer', name: 'its page has stayed beneath a picture while it also stood beside the list'},
])('a channel opens at the next start also if $name', async ({closesFirst}) => {
  await signedInServer();
  const stored = async () => (await getLastViewedChannelIdAndServer())?.channel_id;
  const views = ['older', 'newer'].map((age) => ({age, ...renderHook(() => useChannelAtNextStart('channel'))}));
  const [first, last] = closesFirst === 'older' ? views : views.toReversed();
  first.unmount();
  // The hook does not wait for its writes. Polling would pass at once on the value stored at
  // mounting, so a wrong removal gets time to show.
  await delay(50);
  expect(await stored()).toBe('channel');
  last.unmount();
  await eventually(async () => expect(await stored()).toBeUndefined());
});
