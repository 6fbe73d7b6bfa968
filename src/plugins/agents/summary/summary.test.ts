import {signedInServer} from '@test/signed_in_server';

import {getMyChannel} from '@/database/queries/channel';

import {rangeOfDays} from './day_range';
import {requestChannelSummary} from './request_channel_summary';

test.each([
  [{postid: 'answer', channelid: 'channel'}, {channelId: 'channel'}],
  [{postid: 'answer'}, {error: 'Invalid response from server'}],
])('a summary that is answered with %j gives %j', async (body, result) => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(200, '/analyze', {body});
  expect(await requestChannelSummary(serverUrl, 'channel', 'a i/bot', {days: 7, prompt: 'who?'})).toEqual(result);
  const request = server.received.find(({path}) => path.endsWith('/channel/channel/analyze'));
  expect(request?.url).toMatch(/botUsername=a(%20|\+)i%2Fbot$/);
  expect(request?.body).toEqual({analysis_type: 'summarize_channel', days: 7, prompt: 'who?'});
});

test('unread is what stands below the line of new messages', async () => {
  const {serverUrl, server, database} = await signedInServer();
  await (
    await getMyChannel(database, 'channel')
  )?.update((row) => {
    row.viewedAt = 999;
  });
  await requestChannelSummary(serverUrl, 'channel', 'bot', {unreads_only: true});
  expect(server.received.find(({path}) => path.endsWith('/analyze'))?.body).toEqual({
    analysis_type: 'summarize_channel',
    unreads_only: true,
    since: '1970-01-01T00:00:01.000Z',
  });
});

test('days are those of the calendar that the user saw', () => {
  const evening = new Date(2026, 1, 3, 23, 30);
  expect(rangeOfDays(evening, evening)).toEqual({since: '2026-02-03T00:00:00.000Z', until: '2026-02-03T23:59:59.000Z'});
});
