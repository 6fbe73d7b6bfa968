import {emptyServerDatabase, storeRows} from '@test/server_database';
import {emissionsOf} from '@test/streams';
import {firstValueFrom} from 'rxjs';

import type {ChannelModel} from '@/database/models/channel';

import {observeCanManageChannelMembers} from './role';

type Holder = 'user' | 'team' | 'channel';
type Case = {channel?: Partial<Pick<ChannelModel, 'deleteAt' | 'name' | 'type'>>; heldBy?: Holder};

/** The role "manager" may change who is in a public channel. */
async function mayManageMembers({channel, heldBy}: Case) {
  const database = await emptyServerDatabase();
  const rolesOf = (holder: Holder) => ({roles: holder === heldBy ? 'member manager' : 'member'});
  await storeRows(database.table('Channel'), {id: 'sales', teamId: 'team', type: 'O', name: 'sales', ...channel});
  await storeRows(database.table('MyChannel'), {id: 'sales', ...rolesOf('channel')});
  await storeRows(database.table('MyTeam'), {id: 'team', ...rolesOf('team')});
  const [role] = await storeRows(database.table('Role'), {
    name: 'manager',
    permissions: ['manage_public_channel_members'],
  });
  return {role, answers: observeCanManageChannelMembers(database, 'sales', rolesOf('user'))};
}

test.each<[string, Case, boolean]>([
  ['is not had without the role', {}, false],
  ['comes with a role in the channel', {heldBy: 'channel'}, true],
  ['comes with a role in its team', {heldBy: 'team'}, true],
  ['comes with a role on the server', {heldBy: 'user'}, true],
  ['of public channels does not reach a private one', {heldBy: 'user', channel: {type: 'P'}}, false],
  ['ends when the channel is archived', {heldBy: 'user', channel: {deleteAt: 5}}, false],
  ['is not had in the channel that everybody is in', {heldBy: 'user', channel: {name: 'town-square'}}, false],
])('the right to manage the members %s', async (_name, situation, may) => {
  expect(await firstValueFrom((await mayManageMembers(situation)).answers)).toBe(may);
});

test('a right that is taken from a role is lost at once', async () => {
  const {role, answers} = await mayManageMembers({heldBy: 'channel'});
  const may = await emissionsOf(answers);
  await role.update((row) => (row.permissions = []));
  expect(may).toEqual([true, false]);
});
