import {eventually} from '@test/eventually';
import {aPost} from '@test/fixtures';
import {logged} from '@test/log';
import {signedInServer} from '@test/signed_in_server';

import {getPostById} from '@/database/queries/post';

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
    log: /unknown channel nowhere/,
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
