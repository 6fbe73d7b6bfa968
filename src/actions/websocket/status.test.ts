import {connectedServer} from '@test/connected_server';

import {getCurrentUser} from '@/database/queries/user';

test.each([
  {user_id: 'user', status: 'dnd'},
  {user_id: undefined, status: 'dnd'},
  {user_id: 'other', status: 'online'},
])('the status event of $user_id leaves the user $status', async ({user_id, status}) => {
  const {server, database, handled} = await connectedServer();
  server.emit('status_change', {user_id, status: 'dnd'});
  await handled();

  expect((await getCurrentUser(database))?.status).toBe(status);
});
