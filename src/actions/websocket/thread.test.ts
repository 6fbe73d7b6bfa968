import {connectedServer} from '@test/connected_server';

import {getThreadById} from '@/database/queries/thread';

test('a mention that makes the user follow a thread stays unread until they no longer follow', async () => {
  const {server, database, handled} = await connectedServer({config: {CollapsedThreads: 'always_on'}});
  const root = server.as('bob').post('channel', 'Lunch?');
  server.as('bob').reply(root.id, '@alice At noon?');
  server.emit('thread_follow_changed', {thread_id: root.id, state: true, reply_count: 1});
  await handled();
  expect(await getThreadById(database, root.id)).toMatchObject({
    isFollowing: true,
    unreadMentions: 1,
    unreadReplies: 1,
  });

  server.emit('thread_follow_changed', {thread_id: root.id, state: false, reply_count: 1});
  await handled();
  expect(await getThreadById(database, root.id)).toMatchObject({
    isFollowing: false,
    unreadMentions: 0,
    unreadReplies: 0,
  });
});
