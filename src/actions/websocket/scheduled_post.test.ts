import {hearEvents} from '@test/events';
import {aScheduledPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {queryScheduledPostsForTeam} from '@/database/queries/scheduled_post';

test('scheduled posts follow a burst of events, and an older state does not replace a newer', async () => {
  const {database, server} = await signedInServer();
  const data = (id: string, update_at = 1000) => ({
    scheduledPost: JSON.stringify(aScheduledPost({id, update_at, message: `${id} at ${update_at}`})),
  });
  await hearEvents(server, () => {
    server.emit('scheduled_post_created', data('kept'));
    server.emit('scheduled_post_created', data('sent'));
    server.emit('scheduled_post_updated', data('kept', 3000));
    server.emit('scheduled_post_updated', data('kept', 2000));
    server.emit('scheduled_post_deleted', data('sent'));
    server.emit('scheduled_post_deleted', {});
  });
  expect((await database.table('ScheduledPost').fetch()).map(({message}) => message)).toEqual(['kept at 3000']);
});

test('a post that is scheduled elsewhere is listed, also if its channel is not on this device', async () => {
  const {database, server} = await signedInServer();
  server.addChannel({id: 'left', name: 'left', members: ['bob']});
  const scheduledPost = JSON.stringify(aScheduledPost({channel_id: 'left'}));
  await hearEvents(server, () => server.emit('scheduled_post_created', {scheduledPost}));
  expect(await queryScheduledPostsForTeam(database, 'team').fetchCount()).toBe(1);
});
