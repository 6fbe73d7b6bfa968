import {signedInServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {leaveChannel} from '@/actions/remote/channel_join';
import {updateTeamThreadsAsRead} from '@/actions/remote/thread';
import {syncTeamThreads} from '@/actions/remote/thread_sync';
import {testDevice} from '@/platform/testing';

import {markChannelAsUnread} from './channel_unread';
import {removeReadNotifications} from './notification';

const PUSHES = {
  message: {channel_id: 'channel'},
  reply: {channel_id: 'channel', root_id: 'root', is_crt_enabled: 'true'},
  elsewhere: {channel_id: 'town-square'},
};

test.each([
  {event: 'leaving their channel', act: (url: string) => leaveChannel(url, 'channel'), left: ['elsewhere']},
  {
    event: 'marking all threads as read',
    act: (url: string) => updateTeamThreadsAsRead(url, 'team'),
    left: ['message', 'elsewhere'],
  },
])('notices go with $event', async ({act, left}) => {
  const {serverUrl} = await signedInServer({
    config: {CollapsedThreads: 'always_on'},
    prepare(server) {
      server.as('alice').post('channel', 'Lunch?', {id: 'root'});
      server.as('bob').reply('root', 'At noon');
      server.as('bob').post('channel', 'Are you there?');
      server.as('bob').post('town-square', 'Hello?');
    },
  });
  await syncTeamThreads(serverUrl, 'team');
  Object.entries(PUSHES).forEach(([identifier, fields]) =>
    testDevice.notifications.delivered.push({
      identifier,
      payload: {type: 'message', server_url: serverUrl, ...fields},
      sentAt: Date.now(),
    }),
  );
  await act(serverUrl);
  await waitFor(() => expect(testDevice.notifications.delivered.map(({identifier}) => identifier)).toEqual(left));
});

test('of a channel with a new message, only its notice stays', async () => {
  const {serverUrl} = await signedInServer();
  const sentAt = Date.now();
  ['read elsewhere', 'new'].forEach((identifier, place) =>
    testDevice.notifications.delivered.push({
      identifier,
      payload: {type: 'message', server_url: serverUrl, ...PUSHES.message},
      sentAt: sentAt + 2 * place,
    }),
  );
  await markChannelAsUnread(serverUrl, 'channel', {messageCount: 1, mentionsCount: 1, from: sentAt + 2});
  await removeReadNotifications(serverUrl, sentAt + 10);
  await waitFor(() => expect(testDevice.notifications.delivered.map(({identifier}) => identifier)).toEqual(['new']));
});
