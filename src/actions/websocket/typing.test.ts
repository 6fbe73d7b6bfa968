import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {listenTo} from '@test/listening';

import {Events} from '@/constants/events';

import {userTyping} from './typing';

test('typing is told to the server, and that of others starts and stops with one record', async () => {
  const {serverUrl, server} = await connectedServer({config: {TimeBetweenUserTypingUpdatesMilliseconds: '20'}});
  const heard: object[] = [];
  const names = [Events.USER_TYPING, Events.USER_STOP_TYPING];
  names.forEach((name) => listenTo(name, (typing) => heard.push(typing)));
  userTyping(serverUrl, 'channel');
  server.as('bob').type('channel', 'root');
  await eventually(() => expect(heard).toHaveLength(2));

  expect(heard[0]).toMatchObject({channelId: 'channel', rootId: 'root', userId: 'other', username: 'Bob Baker'});
  expect(heard[1]).toEqual(heard[0]);
  expect(server.frames).toMatchObject([{action: 'user_typing', data: {channel_id: 'channel', parent_id: ''}}]);
});
