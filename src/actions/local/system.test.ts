import {emptyServerDatabase} from '@test/server_database';

import {ServerDataOperator} from '@/database/operator/server';
import {control as sqlite} from '@/platform/sqlite/driver.sim';

import {setCurrentTeamAndChannelId} from './system';

test('a setter whose write fails throws', async () => {
  const operator = new ServerDataOperator(await emptyServerDatabase());
  sqlite.failNextWrite();
  await expect(setCurrentTeamAndChannelId(operator, 'team', 'channel')).rejects.toThrow();
});
