import {connectedServer} from '@test/connected_server';
import {aPost} from '@test/fixtures';
import type {SignedInServer} from '@test/signed_in_server';

import {getChannelById} from '@/database/queries/channel';
import {queryReactionsForPost} from '@/database/queries/reaction';
import {getThreadById} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {delay} from '@/utils/promises';

import {patchChannel} from './channel_change';
import {fetchPostsForChannel} from './post';
import {markThreadAsUnread} from './thread';

type Row = {
  subject: string;
  request: string;
  ask: (app: SignedInServer) => Promise<unknown>;
  change: (app: SignedInServer) => unknown;
  find: (database: Database) => Promise<unknown>;
};

test.each<Row>([
  {
    subject: 'Theirs',
    request: '/channels/channel/patch',
    ask: ({serverUrl}) => patchChannel(serverUrl, 'channel', {display_name: 'Mine'}),
    change: ({server}) => server.as('bob').request('PUT', '/api/v4/channels/channel/patch', {display_name: 'Theirs'}),
    find: async (database) => (await getChannelById(database, 'channel'))?.displayName,
  },
  {
    subject: 'no reaction',
    request: '/channels/channel/posts',
    ask: ({serverUrl}) => fetchPostsForChannel(serverUrl, 'channel'),
    change: ({server}) => server.as('bob').unreact('root', 'smile'),
    find: async (database) => ((await queryReactionsForPost(database, 'root').fetchCount()) ? 'one' : 'no reaction'),
  },
  {
    subject: '2 unread replies',
    request: '/set_unread/reply',
    ask: ({serverUrl}) => markThreadAsUnread(serverUrl, 'team', 'root', 'reply'),
    change: ({server}) => server.as('bob').reply('root', 'One more'),
    find: async (database) => `${(await getThreadById(database, 'root'))?.unreadReplies} unread replies`,
  },
])('a late answer leaves "$subject" as an event has told it since', async ({subject, request, ask, change, find}) => {
  const app = await connectedServer({
    config: {CollapsedThreads: 'always_on'},
    posts: [aPost({id: 'root'}), aPost({id: 'reply', root_id: 'root', user_id: 'other'})],
  });
  const {server, database, handled} = app;
  server.as('alice').request('PUT', '/api/v4/users/me/teams/team/threads/root/following');
  server.as('bob').react('root', 'smile');
  await handled();
  const release = server.delayAnswer(request);
  const asking = ask(app);
  await server.waitForRequest(request);
  await delay(50);
  change(app);
  await handled();
  release();
  await asking;
  expect(await find(database)).toBe(subject);
});
