import type {ChatServer} from '@chat_server/server';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen} from '@testing-library/react-native';

import {setCurrentTeamId} from '@/actions/local/system';
import {handleTeamChange} from '@/actions/remote/team_switch';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {propsToParams} from '@/managers/navigation/params';
import {NavigationStore} from '@/managers/navigation/store';
import {testDevice} from '@/platform/testing';

import {SearchTab} from '.';

afterEach(() => NavigationStore.reset());

test('a search that opens before the teams are known is one in the first team, not in all', async () => {
  const app = await signedInServer();
  const {operator} = getServerDatabaseAndOperator(app.serverUrl);
  await setCurrentTeamId(operator, '');
  renderInApp(<SearchTab />, app);
  await act(() => setCurrentTeamId(operator, 'team'));
  await screen.findByText('From:');
});

test('results follow only whoever chooses another team, and without the filters that fit the last one', async () => {
  const teams = [{id: 'second'}, {id: 'third'}];
  const prepare = (server: ChatServer) => teams.forEach(({id}) => server.addTeam({id, name: id, members: ['alice']}));
  const app = await signedInServer({prepare});
  NavigationStore.updateFromNavigationState({routes: [{name: 'search'}]});
  renderInApp(<SearchTab />, app);
  const field = await screen.findByPlaceholderText('Search messages & files');
  fireEvent.changeText(field, 'in:channel deploy');
  fireEvent(field, 'submitEditing');
  await app.server.waitForRequest('teams/team/posts/search');

  await act(() => setCurrentTeamId(app.operator, 'second'));
  expect(field.props.value).toBe('in:channel deploy');

  await act(() => handleTeamChange(app.serverUrl, 'third'));
  expect(await app.server.waitForRequest('teams/third/posts/search')).toMatchObject({body: {terms: 'deploy'}});
  expect(field.props.value).toBe('deploy');
});

test('a hashtag is searched for in the team of its message', async () => {
  const app = await signedInServer({prepare: (server) => server.addTeam({id: 'second', members: ['alice']})});
  NavigationStore.updateFromNavigationState({routes: [{name: 'search'}]});
  testDevice.router.setParams(propsToParams({searchTerm: '#soup', teamId: 'second'}));
  renderInApp(<SearchTab />, app);
  expect(await app.server.waitForRequest('teams/second/posts/search')).toMatchObject({body: {terms: '#soup'}});
});
