import {stopClock} from '@test/clock';
import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {signedInServer} from '@test/signed_in_server';

import {SECOND} from '@/constants/durations';
import {queryRoles} from '@/database/queries/role';
import {handleReconnect} from '@/managers/websocket/slots';

import {fetchRoles, fetchRolesIfNeeded} from './role';
import {handleReconnect as synchronise} from './sync/reconnect';

test.each([
  {force: false, what: 'the one that is not stored'},
  {force: true, what: 'all, also those that nobody named'},
])('with force $force, asks once for $what', async ({force}) => {
  const {serverUrl, database, server} = await signedInServer();
  const channelUser = queryRoles(database).where({name: 'channel_user'});
  await channelUser.destroyAllPermanently();

  const memberships = [{roles: 'channel_user '}, {roles: 'channel_user'}];
  await fetchRoles(serverUrl, [], memberships, {roles: 'system_user'}, {force});

  const asked = server.received.map(({body}) => (body as string[]).sort());
  expect(asked).toEqual([force ? [...server.state.roles.keys()].sort() : ['channel_user']]);
  expect(await channelUser.fetchCount()).toBe(1);
});

test('asks for a hundred roles at a time', async () => {
  const {serverUrl, server} = await signedInServer();
  const names = Array.from({length: 250}, (_, index) => `role_${index}`);
  await fetchRolesIfNeeded(serverUrl, names);
  expect(server.requests).toHaveLength(3);
});

test('a role that a proxy keeps back comes with a synchronisation: without it, nobody may write', async () => {
  const {serverUrl, database, server} = await connectedServer();
  handleReconnect.fill(synchronise);
  const channelUser = queryRoles(database).where({name: 'channel_user'});
  await channelUser.destroyAllPermanently();
  server.answerByProxy(404, '/roles/names', {times: 1});
  stopClock();
  await fetchRolesIfNeeded(serverUrl, ['channel_user']);
  await eventually(async () => {
    jest.advanceTimersByTime(SECOND);
    expect(await channelUser.fetchCount()).toBe(1);
  });
});
