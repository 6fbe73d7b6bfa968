import {signedInServer} from '@test/signed_in_server';

import {queryChannelMembers} from '@/database/queries/channel';
import {getUserById} from '@/database/queries/user';

import {
  addMembersToChannel,
  fetchChannelMemberships,
  removeMemberFromChannel,
  updateChannelMemberSchemeRoles,
} from './channel_member';

test('somebody is added, promoted, listed and removed', async () => {
  const {serverUrl, database, server} = await signedInServer({
    prepare: (server) => server.addChannel({id: 'mine', name: 'mine', members: ['alice'], admins: ['alice']}),
  });
  server.addUser({id: 'third', username: 'carol'});
  const membership = queryChannelMembers(database, 'mine').where({userId: 'third'});

  await addMembersToChannel(serverUrl, 'mine', ['third']);
  expect(await membership.fetch()).toMatchObject([{schemeAdmin: false}]);
  expect((await getUserById(database, 'third'))?.username).toBe('carol');

  await updateChannelMemberSchemeRoles(serverUrl, 'mine', 'third', {isSchemeUser: true, isSchemeAdmin: true});
  expect(await membership.fetch()).toMatchObject([{schemeAdmin: true}]);

  const page = await fetchChannelMemberships(serverUrl, 'mine', {sort: 'admin'});
  expect(page).toMatchObject({users: {length: 2}, members: {length: 2}});

  await removeMemberFromChannel(serverUrl, 'mine', 'third');
  expect(await membership.fetch()).toEqual([]);
});
