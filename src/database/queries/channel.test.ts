/*
 * Checks the channel searches, the choice of a team's first channel and the right to manage
 * members against stored rows. Each test builds its own database through `aSmallServer`, so a row
 * that one test updates or adds cannot reach another. The expected ids rest on details of those
 * rows, such as accents, the order of words in a name and who shares a conversation, so one change
 * to the rows can alter the outcome of several tests.
 */
import {emptyServerDatabase, storeRows} from '@test/server_database';
import {emissionsOf, firstIdsOf} from '@test/streams';
import {firstValueFrom} from 'rxjs';

import {getDefaultChannelForTeam} from './channel';
import {
  observeDirectChannelsByTerm,
  observeJoinedChannelsByTerm,
  observeNotDirectChannelsByTerm,
  queryChannelsForAutocomplete,
} from './channel_search';
import {observeCanManageChannelMembers} from './role';
import {getUsersFromDMSorted} from './user';

/** A team with two channels, and a conversation with Ann. All are joined. */
async function aSmallServer() {
  // The searches for people leave out the current user, so this id has to be stored along with the
  // users.
  const database = await emptyServerDatabase();
  await storeRows(database.table('System'), {id: 'CURRENT_USER_ID', value: 'me'});
  await storeRows(
    database.table('User'),
    {id: 'me', username: 'myself'},
    {id: 'ann', username: 'ann.tran', email: 'boss@example.com'},
    {id: 'duc', username: 'd1', firstName: 'Văn', lastName: 'Đức'},
  );
  // The conversation's own name does not contain "ann", so a search for her can find it only
  // through her username.
  await storeRows(
    database.table('Channel'),
    {id: 'sales', teamId: 'team', type: 'O', name: 'sales', displayName: 'Bán hàng', createAt: 50},
    {id: 'art', teamId: 'team', type: 'O', name: 'art', displayName: 'Art'},
    {id: 'dm', teamId: '', type: 'D', name: 'a__m', displayName: 'A. T.'},
  );
  // Only the first stored row is handed out, because the last test changes its roles.
  const [sales] = await storeRows(
    database.table('MyChannel'),
    {id: 'sales', isUnread: true, mentionsCount: 2, roles: 'channel_user'},
    {id: 'art', lastPostAt: 40},
    {id: 'dm', mentionsCount: 1, lastPostAt: 60},
  );
  await storeRows(database.table('MyChannelSettings'), ...['sales', 'art', 'dm'].map((id) => ({id, notifyProps: {}})));
  // Duc is only in a team channel. That keeps him among the people without a direct conversation,
  // while Ann is not.
  await storeRows(
    database.table('ChannelMembership'),
    {channelId: 'dm', userId: 'me'},
    {channelId: 'dm', userId: 'ann'},
    {channelId: 'art', userId: 'duc'},
  );
  return {database, sales};
}

// Each term runs through both halves of a search. "ban" finds "Bán hàng" at its start and "HANG"
// at its second word, so case and accents do not count. "tran" is the second word of "ann.tran".
// The term with a quote in it has to be taken as plain text and find nothing.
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
  // "boss" occurs only in Ann's email, so the hit proves that members are searched.
  expect(await queryChannelsForAutocomplete(database, 'boss', true, 'team').fetchIds()).toEqual(['dm']);
  expect(await queryChannelsForAutocomplete(database, '', false, 'team').fetchIds()).toEqual(['art', 'sales']);
  expect((await getUsersFromDMSorted(database, ['duc', 'ann'])).map(({id}) => id)).toEqual(['ann']);
});

test('a user who is not in the default channel gets their first other one, unless they may join the default one', async () => {
  const {database} = await aSmallServer();
  expect((await getDefaultChannelForTeam(database, 'team'))?.id).toBe('art');
  expect((await getDefaultChannelForTeam(database, 'team', 'art'))?.id).toBe('sales');
  // The same call now gives nothing, since a stored role lets the user join the default channel.
  await storeRows(database.table('Role'), {name: 'team_user', permissions: ['join_public_channels']});
  expect(await getDefaultChannelForTeam(database, 'team')).toBeUndefined();
});

test('a right follows the membership, and roles that are stored later', async () => {
  const {database, sales} = await aSmallServer();
  // The list of emissions is started before the changes below and compared after them. The new
  // role name alone gives no right until the role itself is stored, hence one `false` and one
  // `true`.
  const mayManage = await emissionsOf(observeCanManageChannelMembers(database, 'sales', {roles: 'system_user'}));
  await sales.update((row) => (row.roles = 'channel_user channel_admin'));
  await storeRows(database.table('Role'), {name: 'channel_admin', permissions: ['manage_public_channel_members']});
  expect(mayManage).toEqual([false, true]);
  expect(await firstValueFrom(observeCanManageChannelMembers(database, 'dm'))).toBe(false);
});
