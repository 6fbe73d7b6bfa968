import {connectedServer} from '@test/connected_server';

import {handleReconnect} from '@/actions/remote/sync/reconnect';
import {QX_TABLES} from '@/constants/database';
import {getChannelById} from '@/database/queries/channel';
import {getConfigValue} from '@/database/queries/config';
import {queryRolesByNames} from '@/database/queries/role';
import {queryMyTeamsByIds} from '@/database/queries/team';
import {getCurrentUser} from '@/database/queries/user';

test('a new name renames the conversation with that person', async () => {
  const {server, database, handled} = await connectedServer();
  const {id} = server.addConversation('alice', 'bob');
  await handled();
  server.as('bob').request('PUT', '/api/v4/users/me/patch', {first_name: 'Robert'});
  await handled();

  expect((await getChannelById(database, id))?.displayName).toBe('Robert Baker');
});

test("the user's own record is fetched when the event lacks its settings", async () => {
  const {server, database, handled} = await connectedServer();
  const me = server.user('alice');
  Object.assign(me, {update_at: Date.now() + 1000, notify_props: {...me.notify_props, push: 'none'}});
  server.emit('user_updated', {user: {...me, notify_props: {}}});
  await handled();

  expect((await getCurrentUser(database))?.notifyProps?.push).toBe('none');
  expect(server.requests).toContain('POST /plugins/vn.vesk.chat/api/v1/badge_count/refresh');
});

test('the own settings stay while a proxy keeps them back', async () => {
  const {server, serverUrl, database, handled} = await connectedServer();
  const before = (await getCurrentUser(database))?.notifyProps;
  const relent = server.answerByProxy(404, '/users/me');
  server.emit('user_updated', {user: {...server.user('alice'), update_at: Date.now() + 1000, notify_props: {}}});
  await handled().catch(() => undefined);
  relent();
  await handleReconnect(serverUrl);
  expect((await getCurrentUser(database))?.notifyProps).toEqual(before);
});

test('custom profile values and fields follow the server', async () => {
  const {server, database, handled} = await connectedServer();
  server.emit('custom_profile_attributes_values_updated', {user_id: 'other', values: {desk: '12', skills: ['a']}});
  server.emit('custom_profile_attributes_field_created', {field: {id: 'desk', name: 'Desk', type: 'text'}});
  await handled();
  server.emit('custom_profile_attributes_field_deleted', {field_id: 'desk'});
  await handled();

  const values = await database.table(QX_TABLES.SERVER.CUSTOM_PROFILE_ATTRIBUTE).where({userId: 'other'}).fetch();
  expect(values.map(({value}) => value).sort()).toEqual(['12', '["a"]']);
  expect((await database.table(QX_TABLES.SERVER.CUSTOM_PROFILE_FIELD).find('desk'))?.deleteAt).toBeGreaterThan(0);
});

test("only the user's own new roles are stored, with the permissions that were missing", async () => {
  const {server, database, handled} = await connectedServer();
  const admin = queryRolesByNames(database, ['system_admin']);
  await (await admin.fetchFirst())?.destroyPermanently();
  for (const [user_id, roles] of [
    ['user', 'system_user system_admin'],
    ['other', 'system_guest'],
  ]) {
    server.emit('user_role_updated', {user_id, roles});
    server.emit('memberrole_updated', {member: {team_id: 'team', user_id, roles: `team_${user_id}`, delete_at: 0}});
  }
  await handled();

  expect((await getCurrentUser(database))?.roles).toBe('system_user system_admin');
  expect((await queryMyTeamsByIds(database, ['team']).fetchFirst())?.roles).toBe('team_user');
  expect(await admin.fetchCount()).toBe(1);
});

test.each([
  {setting: 'SiteName', fetchesCategories: false},
  {setting: 'EnableManagedChannelCategories', fetchesCategories: true},
])(
  'a change of $setting is stored; categories are fetched: $fetchesCategories',
  async ({setting, fetchesCategories}) => {
    const {server, database, handled} = await connectedServer();
    server.configure({[setting]: 'true'});
    await handled();

    expect(await getConfigValue(database, setting)).toBe('true');
    expect(server.requests.some((request) => request.endsWith('/categories'))).toBe(fetchesCategories);
  },
);
