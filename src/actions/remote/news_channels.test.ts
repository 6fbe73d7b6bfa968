import {eventually} from '@test/eventually';
import {signedInServer} from '@test/signed_in_server';
import {emissionsOf} from '@test/streams';
import {firstValueFrom, of} from 'rxjs';

import {terminateSession} from '@/managers/session/termination';

import {fetchNewsReadOnlyChannels, observeIsNewsReadOnly} from './news_channels';

const ROUTE = 'GET /plugins/vn.vesk.chat/api/v1/readonly-channels';

test('a news channel turns read-only with the answer, which serves all observers', async () => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(200, ROUTE, {body: {channel_names: ['NEWS'], can_post: false}});
  const [news, other] = await Promise.all(
    ['news', 'other'].map((name) => emissionsOf(observeIsNewsReadOnly(serverUrl, of(name)))),
  );
  await eventually(() => expect(news).toEqual([false, true]));

  expect(await firstValueFrom(observeIsNewsReadOnly(serverUrl, of('News')))).toBe(true);
  expect(other).toEqual([false]);
  expect(server.requests).toEqual([ROUTE]);
});

test.each([
  {name: 'for a user who may post news', status: 200, body: {channel_names: ['news'], can_post: true}},
  {name: 'on a server without the plugin', status: 404, body: undefined},
])('no channel is read-only $name', async ({status, body}) => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(status, ROUTE, {body});
  await fetchNewsReadOnlyChannels(serverUrl);

  expect(await firstValueFrom(observeIsNewsReadOnly(serverUrl, of('news')))).toBe(false);
});

test('what was read-only for one user is not so for the next on that server', async () => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(200, ROUTE, {body: {channel_names: ['news'], can_post: false}});
  await fetchNewsReadOnlyChannels(serverUrl);
  await terminateSession(serverUrl);

  expect(await firstValueFrom(observeIsNewsReadOnly(serverUrl, of('news')))).toBe(false);
});
