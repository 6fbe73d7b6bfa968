import {signedInServer} from '@test/signed_in_server';

import {saveWorkspaces} from './save';
import {getConnectionStatus, withAdded, withRemoved, withSharing, type Workspace} from './workspaces';

function aWorkspace(name: string, status: Workspace['status'], fields: Partial<Workspace> = {}): Workspace {
  return {remote_id: name, name, display_name: '', site_url: 'https://far.example', status, ...fields};
}

const listed = (workspaces: Workspace[]) => workspaces.map(({name, status}) => `${name} ${status}`).join(', ');

test.each([
  [{last_ping_at: 700_000}, 'connected'],
  [{last_ping_at: 699_999}, 'offline'],
  [{}, 'offline'],
  [{last_ping_at: 999_999, site_url: 'pending_1'}, 'unconfirmed'],
])('a workspace with %o is %s', (fields, status) => {
  expect(getConnectionStatus(aWorkspace('a', 'saved', fields), 1_000_000)).toBe(status);
});

test('unsaved changes can be taken back', () => {
  const [a, b] = [aWorkspace('a', 'saved'), aWorkspace('b', 'pending')];
  expect(listed(withAdded(withRemoved([a, b], a), a))).toBe('a saved, b pending');
  expect(listed(withRemoved([a, b], b))).toBe('a saved');
  expect(listed(withSharing([a, b], false))).toBe('a removed');
  expect(listed(withSharing(withSharing([a, b], false), true))).toBe('a saved');
});

test.each([
  {refused: '', after: 'b saved, c saved, d saved'},
  {refused: 'c', after: 'a removed, b saved, c pending, d pending'},
  {refused: 'a', after: 'a removed, b saved, c saved, d saved'},
])('saving stops where the server refuses "$refused"', async ({refused, after}) => {
  const {serverUrl, server} = await signedInServer();
  let workspaces = [aWorkspace('a', 'removed'), ...['b', 'c', 'd'].map((name) => aWorkspace(name, 'pending'))];
  for (const {name} of workspaces) {
    server.answerWith(name === refused ? 403 : 200, `/remotecluster/${name}/`, {body: {}});
  }
  const result = await saveWorkspaces(serverUrl, 'channel', workspaces, (now) => (workspaces = now));
  expect(listed(workspaces)).toBe(after);
  expect('error' in result).toBe(refused !== '');
});
