import {emptyServerDatabase, storeConfig, storeRows} from '@test/server_database';
import {emissionsOf} from '@test/streams';
import {firstValueFrom} from 'rxjs';

import type {ChannelNotifyProps, ChannelType} from '@/types/channel';

import {observeMyChannel} from './channel';
import {observeChannelPushBadge, observePushBadgeTotal, observeThreadsPushBadge} from './push_badge';

const EVERYTHING = {includeDmGm: true, includeThreads: true};

test.each<{name: string; type?: ChannelType; props: ChannelNotifyProps; row: number; threads: number; total: number}>([
  {name: "the user's level", props: {}, row: 1, threads: 2, total: 3},
  {name: 'level "all"', props: {push: 'all', push_threads: 'all'}, row: 7, threads: 5, total: 12},
  {name: 'level "none"', props: {push: 'none'}, row: 0, threads: 0, total: 0},
  {name: 'level "none" in a conversation', type: 'D', props: {push: 'none'}, row: 1, threads: 2, total: 3},
  {name: 'muting', props: {push: 'all', mark_unread: 'mention'}, row: 1, threads: 2, total: 0},
])(
  'under $name the row counts $row, the threads $threads and the total $total',
  async ({type = 'O', props, row, threads, total}) => {
    const database = await unreadChannel(type, props);
    const myChannel$ = observeMyChannel(database, 'channel');

    expect(await firstValueFrom(observeChannelPushBadge(database, {id: 'channel', type}, myChannel$))).toBe(row);
    expect(await firstValueFrom(observeThreadsPushBadge(database, 'team', true))).toEqual({
      unreads: true,
      mentions: threads,
    });
    expect(await firstValueFrom(observePushBadgeTotal(database, EVERYTHING))).toEqual({unread: true, count: total});
  },
);

test.each([
  {name: 'another team', type: 'O', options: {teamId: 'other'}, unread: false, count: 0},
  {name: 'conversations', type: 'D', options: {teamId: 'team', includeDmGm: false}, unread: false, count: 0},
  {name: 'threads', type: 'O', options: {includeThreads: false}, unread: true, count: 1},
  {
    name: 'one channel',
    type: 'O',
    options: {includeThreads: false, excludeChannelId: 'channel'},
    unread: false,
    count: 0,
  },
] as const)('a total can leave out $name', async ({type, options, unread, count}) => {
  const database = await unreadChannel(type, {});
  expect(await firstValueFrom(observePushBadgeTotal(database, {...EVERYTHING, ...options}))).toEqual({unread, count});
});

test('a total follows settings and reading, and is silent about the rest', async () => {
  const database = await unreadChannel('O', {});
  const totals = await emissionsOf(observePushBadgeTotal(database, {...EVERYTHING, includeThreads: false}));
  const myChannel = await database.table('MyChannel').find('channel');
  const settings = await database.table('MyChannelSettings').find('channel');

  await myChannel.update((row) => (row.messageCount = 8));
  await settings.update((row) => (row.notifyProps = {push: 'all'}));
  await settings.update((row) => (row.notifyProps = {mark_unread: 'mention'}));

  expect(totals).toEqual([
    {unread: true, count: 1},
    {unread: true, count: 8},
    {unread: false, count: 0},
  ]);
});

/** 7 unread messages with 1 mention, and a thread of 5 unread replies with 2 mentions. */
async function unreadChannel(type: ChannelType, notifyProps: ChannelNotifyProps) {
  const database = await emptyServerDatabase();
  const id = 'channel';
  await storeConfig(database, {CollapsedThreads: 'always_on', Version: '11.7.0'});
  await storeRows(database.table('Channel'), {id, type, teamId: type === 'O' ? 'team' : ''});
  await storeRows(database.table('MyChannel'), {id, isUnread: true, messageCount: 7, mentionsCount: 1});
  await storeRows(database.table('MyChannelSettings'), {id, notifyProps});
  await storeRows(database.table('Post'), {id: 'root', channelId: id});
  await storeRows(database.table('Thread'), {
    id: 'root',
    isFollowing: true,
    replyCount: 5,
    unreadReplies: 5,
    unreadMentions: 2,
  });
  return database;
}
