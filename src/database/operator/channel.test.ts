/*
 * Checks how answers of the server about channels, memberships, channel information and bookmarks
 * change rows that are already stored. Most tests store something, send a second answer and
 * compare the row with what should have been kept or replaced. The unread counts are checked
 * against worked cases, with and without collapsed threads.
 */
import {aBookmark, aChannel, aChannelMembership, aFile} from '@test/fixtures';

import type {RawChannel} from '@/types/channel';

import {emptyOperator, WRITE} from './testing';

// A case lists the fields that differ in the second answer and the name that should remain. The
// unchanged channel keeps `stored` although a new name arrives, because its row is not written at
// all.
test.each<[string, Partial<RawChannel>, string]>([
  ['an unchanged channel', {}, 'stored'],
  ['a changed channel', {update_at: 2000}, 'new'],
  ['an archived channel', {delete_at: 2000}, 'new'],
  ['a channel that became shared', {shared: true}, 'new'],
  ['a direct channel without a name', {type: 'D', update_at: 2000, display_name: ' '}, 'stored'],
  ['a group channel from the server', {type: 'G', update_at: 2000}, 'stored'],
  ['a group channel named on this device', {type: 'G', fake: true}, 'new'],
])('%s with %j ends with the %s name', async (_name, fields, displayName) => {
  const {operator, rows} = await emptyOperator();
  await operator.handleChannel({channels: [aChannel({display_name: 'stored'})], ...WRITE});
  await operator.handleChannel({channels: [aChannel({display_name: 'new', ...fields})], ...WRITE});
  expect(await rows('Channel')).toMatchObject([{displayName}]);
});

// Read 7 of 10 gives 3 unread; 12 of 10 is held at 0 and not stored as -2. With collapsed threads
// the root counts are used, 5 - 4 = 1, and the time of the last root post, unless that is 0: then
// 90 is taken from the last post.
test.each([
  {
    isCRTEnabled: false,
    read: 7,
    lastRoot: 80,
    row: {messageCount: 3, mentionsCount: 2, isUnread: true, lastPostAt: 90},
  },
  {isCRTEnabled: false, read: 12, lastRoot: 80, row: {messageCount: 0, isUnread: false}},
  {isCRTEnabled: true, read: 7, lastRoot: 80, row: {messageCount: 1, mentionsCount: 1, lastPostAt: 80}},
  {isCRTEnabled: true, read: 7, lastRoot: 0, row: {lastPostAt: 90}},
])(
  '$read of 10 read, with collapsed threads $isCRTEnabled, is stored as $row',
  async ({isCRTEnabled, read, lastRoot, row}) => {
    const {operator, rows} = await emptyOperator();
    const channel = aChannel({
      total_msg_count: 10,
      total_msg_count_root: 5,
      last_post_at: 90,
      last_root_post_at: lastRoot,
    });
    const member = aChannelMembership({msg_count: read, msg_count_root: 4, mention_count: 2, mention_count_root: 1});
    // The member is frozen so that a handler that writes to it fails here.
    await operator.handleMyChannel({channels: [channel], myChannels: [Object.freeze(member)], isCRTEnabled, ...WRITE});
    expect(await rows('MyChannel')).toMatchObject([{id: 'channel', ...row}]);
  },
);

test('an answer leaves alone what only this device knows of a channel', async () => {
  const {operator, rows} = await emptyOperator();
  const receive = (last_post_at: number) =>
    operator.handleMyChannel({channels: [aChannel({last_post_at})], myChannels: [aChannelMembership()], ...WRITE});
  const [myChannel] = await receive(10);
  // Sets what the server does not send, so that the next answer has a chance to wipe it.
  await myChannel.update((row) => Object.assign(row, {viewedAt: 1, lastFetchedAt: 2}));
  await receive(20);
  expect(await rows('MyChannel')).toMatchObject([{lastPostAt: 20, viewedAt: 1, lastFetchedAt: 2}]);
});

test('counts are taken from an answer that knows the last counted post, not from an older one', async () => {
  const {operator, rows} = await emptyOperator();
  // Takes one field out, so that the member arrives without it.
  const {autotranslation_disabled: _, ...member} = aChannelMembership({msg_count: 0});
  const receive = (last_post_at: number, total_msg_count: number) =>
    operator.handleMyChannel({channels: [aChannel({last_post_at, total_msg_count})], myChannels: [member], ...WRITE});
  // With 0 messages read, the unread count equals the total. The second answer knows the same last
  // post and raises 1 to 5; the third knows an older one, 10 against 20, and its 3 is ignored.
  await receive(20, 1);
  await receive(20, 5);
  await receive(10, 3);
  expect(await rows('MyChannel')).toMatchObject([{lastPostAt: 20, messageCount: 5}]);
});

test('information keeps the counts that it lacks, also when its create meets a stored row', async () => {
  const {operator, rows} = await emptyOperator();
  // Prepared while the table is empty, so this change is a create. By the time it is written, the
  // next call has stored a row with the same id.
  const late = await operator.handleChannelInfo({
    channelInfos: [{id: 'channel', header: 'new'}],
    prepareRecordsOnly: true,
  });
  await operator.handleChannelInfo({channelInfos: [{id: 'channel', member_count: 7}], ...WRITE});
  await operator.batchRecords(late, 'late');
  // Brings neither header nor count, so both have to survive from the earlier writes.
  await operator.handleChannelInfo({channelInfos: [{id: 'channel', purpose: 'talk'}], ...WRITE});
  expect(await rows('ChannelInfo')).toMatchObject([{header: 'new', purpose: 'talk', memberCount: 7}]);
});

test('each member of a channel is compared with their own row', async () => {
  const {operator} = await emptyOperator();
  const members = (...userIds: string[]) => userIds.map((user_id) => aChannelMembership({user_id}));
  await operator.handleChannelMembership({channelMemberships: members('a'), ...WRITE});
  const changes = await operator.handleChannelMembership({
    channelMemberships: members('a', 'b'),
    prepareRecordsOnly: true,
  });
  // The row id joins channel and user. Member `a` is already stored and unchanged, which leaves a
  // single create for `b`.
  expect(changes).toMatchObject([{id: 'channel-b', userId: 'b', pending: 'create'}]);
});

test('a bookmark comes and goes with its file', async () => {
  const {operator, ids} = await emptyOperator();
  const bookmark = aBookmark({type: 'file', file_id: 'file', file: aFile()});
  // The second bookmark arrives already deleted and must not be stored.
  await operator.handleChannelBookmark({bookmarks: [bookmark, aBookmark({id: 'gone', delete_at: 5})], ...WRITE});
  expect([await ids('ChannelBookmark'), await ids('File')]).toEqual([['bookmark'], ['file']]);
  // The same `update_at` and position mean no change, for the bookmark or its file.
  expect(await operator.handleChannelBookmark({bookmarks: [bookmark], ...WRITE})).toEqual([]);
  // The delete time is set on the bookmark alone, and the file has to follow it.
  await operator.handleChannelBookmark({bookmarks: [{...bookmark, delete_at: 5}], ...WRITE});
  expect([await ids('ChannelBookmark'), await ids('File')]).toEqual([[], []]);
});
