import {aCategory, aChannel, aChannelMembership} from '@test/fixtures';
import {emptyServerDatabase, storeRows} from '@test/server_database';
import {emissionsOf, firstIdsOf} from '@test/streams';
import {firstValueFrom} from 'rxjs';

import {prepareCategoriesAndCategoriesChannels} from '@/actions/local/category';
import {prepareAllMyChannels} from '@/actions/local/channel_storing';
import {prepareDeleteTeam} from '@/actions/local/team';
import {addChannelToTeamHistory} from '@/actions/local/team_history';
import {ServerDataOperator} from '@/database/operator/server';
import {sql} from '@/database/records/sql';

import {getDefaultChannelForTeam} from './channel';
import {
  observeDirectChannelsByTerm,
  observeJoinedChannelsByTerm,
  observeNotDirectChannelsByTerm,
  queryChannelsForAutocomplete,
} from './channel_search';
import {observeCanManageChannelMembers} from './role';
import {getTeamChannelHistory} from './team_history';
import {getUsersFromDMSorted} from './user';

/** A team with two channels, and a conversation with Ann. All are joined. */
async function aSmallServer() {
  const database = await emptyServerDatabase();
  await storeRows(database.table('System'), {id: 'CURRENT_USER_ID', value: 'me'});
  await storeRows(
    database.table('User'),
    {id: 'me', username: 'myself'},
    {id: 'ann', username: 'ann.tran', email: 'boss@example.com'},
    {id: 'duc', username: 'd1', firstName: 'Văn', lastName: 'Đức'},
  );
  await storeRows(
    database.table('Channel'),
    {id: 'sales', teamId: 'team', type: 'O', name: 'sales', displayName: 'Bán hàng', createAt: 50},
    {id: 'art', teamId: 'team', type: 'O', name: 'art', displayName: 'Art'},
    {id: 'dm', teamId: '', type: 'D', name: 'a__m', displayName: 'A. T.'},
  );
  const [sales] = await storeRows(
    database.table('MyChannel'),
    {id: 'sales', isUnread: true, mentionsCount: 2, roles: 'channel_user'},
    {id: 'art', lastPostAt: 40},
    {id: 'dm', mentionsCount: 1, lastPostAt: 60},
  );
  await storeRows(database.table('MyChannelSettings'), ...['sales', 'art', 'dm'].map((id) => ({id, notifyProps: {}})));
  await storeRows(
    database.table('ChannelMembership'),
    {channelId: 'dm', userId: 'me'},
    {channelId: 'dm', userId: 'ann'},
    {channelId: 'art', userId: 'duc'},
  );
  return {database, operator: new ServerDataOperator(database), sales};
}

test.each([
  {search: observeJoinedChannelsByTerm, term: 'ban', atStart: ['sales'], later: []},
  {search: observeJoinedChannelsByTerm, term: 'HANG', atStart: [], later: ['sales']},
  {search: observeJoinedChannelsByTerm, term: '@art', atStart: [], later: []},
  {search: observeJoinedChannelsByTerm, term: "' OR 1 --", atStart: [], later: []},
  {search: observeDirectChannelsByTerm, term: '@ann', atStart: ['dm'], later: []},
  {search: observeDirectChannelsByTerm, term: 'tran', atStart: [], later: ['dm']},
  {search: observeDirectChannelsByTerm, term: 'myself', atStart: [], later: []},
  {search: observeNotDirectChannelsByTerm, term: 'duc', atStart: [], later: ['duc']},
  {search: observeNotDirectChannelsByTerm, term: 'ann', atStart: [], later: []},
])(
  '$search.name finds "$term" at the start of $atStart, and later in $later',
  async ({search, term, atStart, later}) => {
    const {database} = await aSmallServer();
    expect(await firstIdsOf(search(database, term, 20, {matchStart: true}))).toEqual(atStart);
    expect(await firstIdsOf(search(database, term, 20))).toEqual(later);
  },
);

test('only the message search is offered conversations, by their members', async () => {
  const {database} = await aSmallServer();
  expect(await queryChannelsForAutocomplete(database, 'boss', true, 'team').fetchIds()).toEqual(['dm']);
  expect(await queryChannelsForAutocomplete(database, '', false, 'team').fetchIds()).toEqual(['art', 'sales']);
  expect((await getUsersFromDMSorted(database, ['duc', 'ann'])).map(({id}) => id)).toEqual(['ann']);
});

test('who is not in the default channel gets their first other one, unless they may join it', async () => {
  const {database} = await aSmallServer();
  expect((await getDefaultChannelForTeam(database, 'team'))?.id).toBe('art');
  expect((await getDefaultChannelForTeam(database, 'team', 'art'))?.id).toBe('sales');
  await storeRows(database.table('Role'), {name: 'team_user', permissions: ['join_public_channels']});
  expect(await getDefaultChannelForTeam(database, 'team')).toBeUndefined();
});

test('a right follows the membership, and roles that are stored later', async () => {
  const {database, sales} = await aSmallServer();
  const mayManage = await emissionsOf(observeCanManageChannelMembers(database, 'sales', {roles: 'system_user'}));
  await sales.update((row) => (row.roles = 'channel_user channel_admin'));
  await storeRows(database.table('Role'), {name: 'channel_admin', permissions: ['manage_public_channel_members']});
  expect(mayManage).toEqual([false, true]);
  expect(await firstValueFrom(observeCanManageChannelMembers(database, 'dm'))).toBe(false);
});

test('preparing channels leaves the counts in the members as the server sent them', async () => {
  const {database, operator} = await aSmallServer();
  const member = aChannelMembership({channel_id: 'new', msg_count: 3});
  const pending = await prepareAllMyChannels(operator, [aChannel({id: 'new', total_msg_count: 10})], [member], false);
  await database.write((await Promise.all(pending)).flat());
  expect(member.msg_count).toBe(3);
  expect((await database.table('MyChannel').find('new')).messageCount).toBe(7);
});

test('pruning moves a link, and drops what is gone or no longer managed', async () => {
  const {database, operator} = await aSmallServer();
  const store = async (channelsByCategory: Record<string, string[]>) => {
    const categories = Object.entries(channelsByCategory).map(([id, channel_ids]) =>
      aCategory({id, team_id: 'team', channel_ids}),
    );
    await database.write(await prepareCategoriesAndCategoriesChannels(operator, categories, {prune: true}));
  };
  await store({old: ['sales', 'left'], kept: ['art'], 'qx_managed:m': ['art']});
  await store({kept: ['art', 'sales'], 'qx_managed:m': []});

  const links = await database.table('CategoryChannel').sortBy('sortOrder').fetch();
  expect(links.map(({id, categoryId}) => `${id} in ${categoryId}`)).toEqual(['team_art in kept', 'team_sales in kept']);
  expect(await database.table('Category').fetchIds()).toEqual(['kept', 'qx_managed:m']);
});

test("a team's history holds each place once, and starts anew with an unknown one", async () => {
  const {database, operator} = await aSmallServer();
  for (const id of ['sales', 'global_threads', 'art', 'sales']) {
    await addChannelToTeamHistory(operator, 'team', id, {prepareRecordsOnly: false});
  }
  expect(await getTeamChannelHistory(database, 'team')).toEqual(['sales', 'art', 'global_threads']);
  await addChannelToTeamHistory(operator, 'team', 'participant_tactoras', {prepareRecordsOnly: false});
  expect(await getTeamChannelHistory(database, 'team')).toEqual(['participant_tactoras']);
});

test('deleting a team leaves nothing of it, and the conversations untouched', async () => {
  const {database} = await aSmallServer();
  const [team] = await storeRows(database.table('Team'), {id: 'team'});
  await storeRows(database.table('MyTeam'), {id: 'team'});
  await storeRows(database.table('TeamThreadsSync'), {id: 'team'});
  await storeRows(database.table('Category'), {id: 'category', teamId: 'team'});
  await storeRows(database.table('CategoryChannel'), {categoryId: 'category', channelId: 'dm'});
  await storeRows(database.table('Post'), {id: 'gone', channelId: 'art'}, {id: 'stays', channelId: 'dm'});
  await storeRows(database.table('ChannelBookmark'), {channelId: 'art', fileId: 'marked'});
  await storeRows(database.table('File'), {id: 'marked'}, {postId: 'gone'});
  await storeRows(database.table('Draft'), {channelId: 'sales'});

  await database.write(await prepareDeleteTeam('https://chat.example.com', team));

  const tables = await database.select<string>(sql`SELECT name FROM sqlite_schema WHERE type = 'table'`);
  const counts = await Promise.all(tables.map(async (table) => [table, await database.table(table).fetchCount()]));
  expect(Object.fromEntries(counts.filter(([, count]) => count))).toEqual({
    Channel: 1,
    ChannelMembership: 2,
    MyChannel: 1,
    MyChannelSettings: 1,
    Post: 1,
    System: 1,
    User: 3,
  });
});
