import {connectedServer} from '@test/connected_server';

import {switchToChannel} from '@/actions/local/channel';
import {getMyChannel} from '@/database/queries/channel';

import {refetchCrossedChannels} from './crossed_events';

test('a channel that opens while it is fetched once more stays read', async () => {
  const {serverUrl, database, server, handled} = await connectedServer();
  const startedAt = Date.now();
  server.as('bob').post('channel', '@alice look');
  await handled();
  expect(await getMyChannel(database, 'channel')).toMatchObject({isUnread: true, mentionsCount: 1});

  const release = server.stall('/channels/channel/members/me');
  const refetching = refetchCrossedChannels(serverUrl, startedAt);
  await server.waitForRequest('/channels/channel/members/me');
  await switchToChannel(serverUrl, 'channel');
  release();
  await refetching;

  expect(await getMyChannel(database, 'channel')).toMatchObject({isUnread: false, mentionsCount: 0});
});
