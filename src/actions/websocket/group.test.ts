import {hearEvents} from '@test/events';
import {signedInServer} from '@test/signed_in_server';

test('joining or leaving one group leaves the others as they are', async () => {
  const {database, server} = await signedInServer();
  await hearEvents(server, () => {
    for (const id of ['a', 'b', 'c']) {
      server.addGroup({id, name: id, members: ['alice']});
      server.emit('received_group_associated_to_team', {group_team: JSON.stringify({group_id: id, team_id: 'team'})});
    }
    server.emit('group_member_delete', {group_member: JSON.stringify({group_id: 'b', user_id: 'user'})});
    server.emit('received_group_not_associated_to_team', {
      group_team: JSON.stringify({group_id: 'c', team_id: 'team'}),
    });
  });
  expect(await database.table('Group').fetchIds()).toEqual(['a', 'b', 'c']);
  expect(await database.table('GroupMembership').fetchIds()).toEqual(['a-user', 'c-user']);
  expect(await database.table('GroupTeam').fetchIds()).toEqual(['a-team', 'b-team']);
});

test.each(['{broken', '{"group_id":"unknown","user_id":"user"}'])(
  'after %s the groups are fetched',
  async (group_member) => {
    const {server} = await signedInServer();
    await hearEvents(server, () => server.emit('group_member_delete', {group_member}, {user_id: 'user'}));
    expect((await server.waitForRequest()).path).toBe('/api/v4/users/user/groups');
  },
);
