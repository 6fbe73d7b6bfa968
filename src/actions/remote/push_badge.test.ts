import {stopClock} from '@test/clock';
import {signedInServer} from '@test/signed_in_server';

import {requestBadgeRefresh} from './push_badge';

test('a server is asked to count anew at most every two seconds', async () => {
  const {serverUrl, server} = await signedInServer();
  stopClock();
  const sent = [];
  for (const ms of [0, 1999, 1]) {
    jest.advanceTimersByTime(ms);
    await requestBadgeRefresh(serverUrl);
    sent.push(server.requests.length);
  }
  expect(sent).toEqual([1, 1, 2]);
});
