import type {ChatServer} from '@chat_server/server';
import {stopClock} from '@test/clock';
import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {aPost} from '@test/fixtures';
import {logged} from '@test/log';
import {signedInServer} from '@test/signed_in_server';

import {handleReconnect} from '@/actions/remote/sync/reconnect';
import {SECOND} from '@/constants/durations';
import {getMyChannel} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import {getMyTeamById} from '@/database/queries/team';
import {getUserById} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import * as slots from '@/managers/websocket/slots';

import {handleWebSocketEvent} from './dispatcher';
import {EVENT_HANDLERS} from './events';

const anEvent = (event: string, data: Record<string, unknown>, channel_id = 'channel') => ({
  event,
  data,
  broadcast: {channel_id, team_id: '', user_id: ''},
  seq: 0,
});

test.each([
  {name: 'an unknown name', event: anEvent('constructor', {}), log: /unknown event .*constructor/},
  {name: 'a field that is no JSON', event: anEvent('posted', {post: '{"message":"private'}), log: /unreadable field/},
  {name: 'a missing field', event: anEvent('multiple_channels_viewed', {}), log: /cannot handle event/},
  {
    name: 'an unknown channel',
    event: anEvent('posted', {post: aPost({id: 'lost', channel_id: 'nowhere', message: 'private'})}, 'nowhere'),
    log: /Unable to find the channel/,
  },
])('an event with $name is logged and dropped, and the next one handled', async ({event, log}) => {
  const {serverUrl, database} = await signedInServer();
  handleWebSocketEvent(serverUrl, event);
  handleWebSocketEvent(serverUrl, anEvent('posted', {post: JSON.stringify(aPost({id: 'next'}))}));

  await eventually(() => expect(logged()).toMatch(log));
  await eventually(async () => expect(await getPostById(database, 'next')).toBeDefined());
  expect(await getPostById(database, 'lost')).toBeUndefined();
  expect(logged()).not.toContain('private');
});

test('no event without its data, and none of an unknown server, ends in an unhandled failure', async () => {
  const {serverUrl, database} = await signedInServer({config: {TimeBetweenUserTypingUpdatesMilliseconds: '0'}});
  for (const name of EVENT_HANDLERS.keys()) {
    handleWebSocketEvent(serverUrl, anEvent(name, {}));
    handleWebSocketEvent('https://gone.example.com', anEvent(name, {}));
  }
  handleWebSocketEvent(serverUrl, anEvent('posted', {post: aPost({id: 'next'})}));

  await eventually(async () => expect(await getPostById(database, 'next')).toBeDefined());
});

type Missing = {
  refused: string;
  happen: (server: ChatServer) => unknown;
  find: (database: Database) => Promise<unknown>;
};

test.each<Missing>([
  {
    refused: '/channels/channel/members/me',
    happen: (server) => server.as('alice').request('POST', '/api/v4/users/me/posts/post/set_unread', {}),
    find: async (database) => (await getMyChannel(database, 'channel'))?.isUnread,
  },
  {
    refused: '/teams/far/members/me',
    happen(server) {
      server.addTeam({id: 'far', allow_open_invite: true, members: []});
      server.as('alice').request('POST', '/api/v4/teams/far/members', {team_id: 'far', user_id: 'user'});
    },
    find: (database) => getMyTeamById(database, 'far'),
  },
  {
    refused: '/users/ids',
    happen(server) {
      server.addUser({id: 'newcomer'});
      server.as('newcomer').join('channel');
      server.as('newcomer').post('channel', 'Hello');
    },
    find: (database) => getUserById(database, 'newcomer'),
  },
])('what an event tells of is synchronised when $refused cannot be fetched', async ({refused, happen, find}) => {
  const {database, server, handled} = await connectedServer({posts: [aPost({user_id: 'other'})]});
  server.as('alice').view('channel');
  await handled();
  slots.handleWebSocketEvent.fill(handleWebSocketEvent);
  slots.handleReconnect.fill(handleReconnect);
  const relent = server.answerByProxy(404, refused);
  stopClock();
  happen(server);
  await eventually(() => expect(logged()).toMatch(/cannot handle event|error on fetchAuthors/));
  relent();
  await eventually(async () => {
    jest.advanceTimersByTime(SECOND);
    expect(await find(database)).toBeTruthy();
  });
});

test('a request without an answer holds up the messages of its channel for some seconds only', async () => {
  const {database, server, handled} = await connectedServer();
  await handled();
  server.stall('POST /api/v4/users/ids');
  stopClock();
  server.addUser({id: 'newcomer'});
  server.as('newcomer').join('channel');
  await server.waitForRequest('POST /api/v4/users/ids');
  server.as('bob').post('channel', 'Welcome', {id: 'welcome'});
  await eventually(
    async () => {
      jest.advanceTimersByTime(SECOND);
      expect(await getPostById(database, 'welcome')).toBeDefined();
    },
    {times: 30},
  );
});
