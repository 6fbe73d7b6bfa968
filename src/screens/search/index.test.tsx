import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, screen} from '@testing-library/react-native';

import {setCurrentTeamId} from '@/actions/local/system';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';

import {SearchTab} from '.';

test('a search that opens before the teams are known is one in the first team, not in all', async () => {
  const app = await signedInServer();
  const {operator} = getServerDatabaseAndOperator(app.serverUrl);
  await setCurrentTeamId(operator, '');
  renderInApp(<SearchTab />, app);
  await act(() => setCurrentTeamId(operator, 'team'));
  await screen.findByText('From:');
});
