import {signedInServer} from '@test/signed_in_server';

import {orThrow} from '@/actions/frame';
import {queryGroupsByNameInChannel} from '@/database/queries/group';
import {delay} from '@/utils/promises';

import {
  fetchFilteredTeamGroups,
  fetchGroupsByNames,
  fetchGroupsForChannel,
  fetchGroupsForChannelIfConstrained,
} from './group';

test("a channel's stored groups follow the server's list", async () => {
  const {serverUrl, database, server} = await signedInServer();
  for (const name of ['cooks', 'bakers']) {
    server.addGroup({id: name, name});
    server.state.groupLinks.set(name, 'channel', true);
    await fetchGroupsForChannel(serverUrl, 'channel');
    server.state.groupLinks.delete(name, 'channel');
    expect(await queryGroupsByNameInChannel(database, '', 'channel').fetchIds()).toEqual([name]);
  }
});

test("a team's groups are filtered without regard to case, also when they are stored already", async () => {
  const {serverUrl, server} = await signedInServer();
  ['cooks', 'bakers'].forEach((name) => server.state.groupLinks.set(server.addGroup({name}).id, 'team', true));
  await fetchFilteredTeamGroups(serverUrl, '', 'team');
  const groups = orThrow(await fetchFilteredTeamGroups(serverUrl, 'OOK', 'team'));
  expect(groups.map(({name}) => name)).toEqual(['cooks']);
});

test('only a constrained channel is asked for its groups', async () => {
  const {serverUrl, server} = await signedInServer({
    prepare: (cast) => cast.addChannel({id: 'staff', group_constrained: true}),
  });
  await Promise.all(['channel', 'nowhere', 'staff'].map((id) => fetchGroupsForChannelIfConstrained(serverUrl, id)));
  expect(server.requests).toEqual(['GET /api/v4/channels/staff/groups']);
});

test('the groups of all names in a long message are asked for a few at a time', async () => {
  const {serverUrl, server} = await signedInServer();
  const release = server.stall('/groups');
  const fetching = fetchGroupsByNames(
    serverUrl,
    Array.from({length: 20}, (_, index) => `name-${index}`),
  );
  await server.waitForRequest('/groups');
  await delay(100);
  expect(server.received.length).toBeLessThan(10);
  release();
  await fetching;
  expect(server.received).toHaveLength(20);
});
