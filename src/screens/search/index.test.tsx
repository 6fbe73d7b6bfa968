import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen} from '@testing-library/react-native';

import {setCurrentTeamId} from '@/actions/local/system';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {NavigationStore} from '@/managers/navigation/store';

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

test('a search follows into another team without the filters that fit only the last one', async () => {
  const app = await signedInServer({prepare: (server) => server.addTeam({id: 'second', members: ['alice']})});
  NavigationStore.updateFromNavigationState({routes: [{name: 'search'}]});
  renderInApp(<SearchTab />, app);
  const field = await screen.findByPlaceholderText('Search messages & files');
  fireEvent.changeText(field, 'in:channel deploy');
  fireEvent(field, 'submitEditing');
  await app.server.waitForRequest('teams/team/posts/search');

  await act(() => setCurrentTeamId(app.operator, 'second'));

  expect(await app.server.waitForRequest('teams/second/posts/search')).toMatchObject({body: {terms: 'deploy'}});
  expect(field.props.value).toBe('deploy');
});
