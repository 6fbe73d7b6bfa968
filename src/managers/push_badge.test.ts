import {signedInServer} from '@test/signed_in_server';

import {computeAppBadge, requestBadgeRefresh} from './push_badge';

test.each([
  {status: 200, body: {count: 4}, badge: {count: 5, fromPlugin: true}},
  {status: 200, body: {count: 0}, badge: {count: 1, fromPlugin: true}},
  {status: 200, body: {count: 3.5}, badge: {count: 11, fromPlugin: false}},
  {status: 200, body: {count: -1}, badge: {count: 11, fromPlugin: false}},
  {status: 200, body: {count: '4'}, badge: {count: 11, fromPlugin: false}},
  {status: 404, body: undefined, badge: {count: 11, fromPlugin: false}},
])('the answer $status $body gives the badge $badge', async ({status, body, badge}) => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(status, 'GET /plugins/vn.vesk.chat/api/v1/badge_count?kind=push', {body});
  const servers = [
    {serverUrl, localMentions: 10},
    {serverUrl: 'https://signed-out.example.com', localMentions: 1},
  ];
  expect(await computeAppBadge(servers)).toEqual(badge);
});

test('a server is asked to count anew at most every two seconds', async () => {
  const {serverUrl, server} = await signedInServer();
  jest.useFakeTimers({doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask']});
  const sent = [];
  for (const ms of [0, 1999, 1]) {
    jest.advanceTimersByTime(ms);
    await requestBadgeRefresh(serverUrl);
    sent.push(server.requests.length);
  }
  expect(sent).toEqual([1, 1, 2]);
});
