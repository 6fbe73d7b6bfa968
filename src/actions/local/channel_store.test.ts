import {aChannel, aChannelMembership} from '@test/fixtures';
import {emptyServerDatabase} from '@test/server_database';

import {ServerDataOperator} from '@/database/operator/server';

import {prepareAllMyChannels} from './channel_store';

test('preparing channels leaves the counts in the members as the server sent them', async () => {
  const database = await emptyServerDatabase();
  const operator = new ServerDataOperator(database);
  const member = aChannelMembership({channel_id: 'new', msg_count: 3});
  const pending = await prepareAllMyChannels(operator, [aChannel({id: 'new', total_msg_count: 10})], [member], false);
  await database.write((await Promise.all(pending)).flat());
  expect(member.msg_count).toBe(3);
  expect((await database.table('MyChannel').find('new')).messageCount).toBe(7);
});
