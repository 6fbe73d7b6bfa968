import {signedInServer} from '@test/signed_in_server';

import {orThrow} from '@/actions/frame';
import {DAY} from '@/constants/durations';

import {fetchMyChannel} from './channel';
import {fetchPostsForUnreadChannels} from './posts_of_channels';

test('a channel that stays unread is fetched ahead when it has news, or messages that may still be corrected', async () => {
  const {serverUrl, server} = await signedInServer();
  async function countRequests() {
    const {channels, memberships} = orThrow(await fetchMyChannel(serverUrl, 'channel', {fetchOnly: true}));
    const earlier = server.requests.length;
    await fetchPostsForUnreadChannels(serverUrl, [], channels, memberships);
    return server.requests.slice(earlier).filter((request) => request.endsWith('/channel/posts')).length;
  }
  server.state.clock.at(Date.now() - 20 * DAY, () => server.as('bob').post('channel', 'No longer kept'));
  expect(await countRequests()).toBe(0);
  server.state.clock.at(Date.now() - 2 * DAY, () => server.as('bob').post('channel', 'Old'));
  expect([await countRequests(), await countRequests()]).toEqual([1, 0]);
  server.as('bob').post('channel', 'New');
  expect([await countRequests(), await countRequests()]).toEqual([1, 1]);
});
