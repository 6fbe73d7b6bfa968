import {emptyServerDatabase, storeRows} from '@test/server_database';
import {signedInServer} from '@test/signed_in_server';

import {getMyTeamById, getTeamById} from '@/database/queries/team';
import {sql} from '@/database/records/sql';

import {prepareDeleteTeam, removeUserFromTeam} from './team';

test('deleting a team leaves only what is unsent of it, and the conversations untouched', async () => {
  const database = await emptyServerDatabase();
  await storeRows(database.table('User'), {id: 'ann'});
  const channels = [
    {id: 'sales', teamId: 'team'},
    {id: 'art', teamId: 'team'},
    {id: 'dm', teamId: ''},
  ];
  await storeRows(database.table('Channel'), ...channels);
  await storeRows(database.table('MyChannel'), ...channels.map(({id}) => ({id})));
  await storeRows(database.table('MyChannelSettings'), ...channels.map(({id}) => ({id, notifyProps: {}})));
  await storeRows(database.table('ChannelMembership'), ...channels.map(({id}) => ({channelId: id, userId: 'ann'})));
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
    ChannelMembership: 1,
    Draft: 1,
    MyChannel: 1,
    MyChannelSettings: 1,
    Post: 1,
    User: 1,
  });
});

test('a team is left even if its own row is missing', async () => {
  const {serverUrl, database} = await signedInServer();
  await (await getTeamById(database, 'team'))?.destroyPermanently();
  expect(await removeUserFromTeam(serverUrl, 'team')).toEqual({});
  expect(await getMyTeamById(database, 'team')).toBeUndefined();
  expect(await database.table('MyChannel').fetchCount()).toBe(0);
});
