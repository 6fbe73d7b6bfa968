import {emptyServerDatabase, storeRows} from '@test/server_database';

import {ServerDataOperator} from '@/database/operator/server';
import {getTeamChannelHistory} from '@/database/queries/team_history';

import {addChannelToTeamHistory} from './team_history';

test("a team's history holds each place once, and starts anew with an unknown one", async () => {
  const database = await emptyServerDatabase();
  const operator = new ServerDataOperator(database);
  await storeRows(database.table('MyChannel'), {id: 'sales'}, {id: 'art'});
  for (const id of ['sales', 'participant_tactoras', 'art', 'sales']) {
    await addChannelToTeamHistory(operator, 'team', id, {prepareRecordsOnly: false});
  }
  expect(await getTeamChannelHistory(database, 'team')).toEqual(['sales', 'art', 'participant_tactoras']);
  await addChannelToTeamHistory(operator, 'team', 'lost', {prepareRecordsOnly: false});
  expect(await getTeamChannelHistory(database, 'team')).toEqual(['lost']);
});
