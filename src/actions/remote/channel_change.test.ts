import {aPost} from '@test/fixtures';
import {sidebarOf} from '@test/sidebar';
import {signedInServer} from '@test/signed_in_server';

import {orThrow} from '@/actions/frame';
import {getChannelById, getChannelInfo} from '@/database/queries/channel';

import {
  archiveChannel,
  convertChannelToPrivate,
  createChannel,
  patchChannel,
  setChannelAutotranslation,
  unarchiveChannel,
} from './channel_change';

function asAdministrator(config?: Record<string, string>) {
  return signedInServer({
    prepare: (server) => Object.assign(server.user('alice'), {roles: 'system_user system_admin'}),
    posts: [aPost()],
    config,
  });
}

test('a channel is made, changed, made private, archived and restored', async () => {
  const {serverUrl, database} = await asAdministrator();
  const {id} = orThrow(await createChannel(serverUrl, 'Our Plans', 'Planning', 'Old header', 'O')).channel;
  const channel = await getChannelById(database, id);
  expect(channel).toMatchObject({name: 'our-plans', teamId: 'team', type: 'O'});
  expect((await sidebarOf(database)).Channels[0]).toBe(id);

  await patchChannel(serverUrl, id, {display_name: 'Plans', header: 'New header'});
  await convertChannelToPrivate(serverUrl, id);
  await archiveChannel(serverUrl, id);
  expect(await getChannelInfo(database, id)).toMatchObject({header: 'New header', purpose: 'Planning'});
  expect(channel?.deleteAt).toBeGreaterThan(0);

  await unarchiveChannel(serverUrl, id);
  expect(channel).toMatchObject({displayName: 'Plans', type: 'P', deleteAt: 0, pending: undefined});
});

test.each([
  {status: 200, isStored: false},
  {status: 403, isStored: true},
])(
  'where archives cannot be viewed, a channel whose archiving gets $status stays stored: $isStored',
  async ({status, isStored}) => {
    const {serverUrl, database, server} = await asAdministrator({ExperimentalViewArchivedChannels: 'false'});
    server.answerWith(status);
    await archiveChannel(serverUrl, 'channel');
    expect(Boolean(await getChannelById(database, 'channel'))).toBe(isStored);
  },
);

test('posts are dropped when translation is turned off, not when it is turned on', async () => {
  const {serverUrl, database} = await asAdministrator();
  await setChannelAutotranslation(serverUrl, 'channel', true);
  expect(await database.table('Post').fetchCount()).toBe(1);
  await setChannelAutotranslation(serverUrl, 'channel', false);
  expect(await database.table('Post').fetchCount()).toBe(0);
});
