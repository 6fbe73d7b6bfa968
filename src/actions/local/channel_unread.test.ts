import {signedInServer} from '@test/signed_in_server';

import {HOUR, SECOND} from '@/constants/durations';
import {getMyChannel} from '@/database/queries/channel';
import {testDevice} from '@/platform/testing';

import {markChannelAsUnread, markChannelAsViewed} from './channel_unread';

test.each([
  {onlyCounts: false, movesLastView: true},
  {onlyCounts: true, movesLastView: false},
])(
  'viewing a channel that is marked unread clears the mark, and moves its last view: $movesLastView',
  async ({onlyCounts, movesLastView}) => {
    const {serverUrl, database} = await signedInServer();
    const member = await getMyChannel(database, 'channel');

    await markChannelAsUnread(serverUrl, 'channel', {messageCount: 3, mentionsCount: 2, from: 1000});
    expect(member).toMatchObject({isUnread: true, manuallyUnread: true, mentionsCount: 2, lastViewedAt: 999});

    await markChannelAsViewed(serverUrl, 'channel', {onlyCounts, prepareRecordsOnly: false});
    expect(member).toMatchObject({isUnread: false, manuallyUnread: false, mentionsCount: 0, messageCount: 3});
    expect(member).toMatchObject({viewedAt: 999, pending: undefined});
    expect(member?.lastViewedAt !== 999).toBe(movesLastView);
    expect(testDevice.notifications.removed).toEqual([{serverUrl, channelId: 'channel'}]);
  },
);

test.each([-HOUR, HOUR])(
  'the next visit begins where this one ended, with a clock that is wrong by %d',
  async (error) => {
    const {serverUrl, database, client} = await signedInServer();
    const realNow = Date.now.bind(Date);
    jest.spyOn(Date, 'now').mockImplementation(() => realNow() + error);
    await client.getStatusesByIds(['user']);
    await markChannelAsViewed(serverUrl, 'channel', {prepareRecordsOnly: false});
    jest.restoreAllMocks();
    const member = await getMyChannel(database, 'channel');
    expect(Math.abs((member?.lastViewedAt ?? 0) - Date.now())).toBeLessThan(5 * SECOND);
  },
);
