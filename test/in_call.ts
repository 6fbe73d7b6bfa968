/*
 * Builds a running call on the simulated server and in the app, on top of a signed-in connection.
 * The app's own state of calls has to be loaded before the current call is made, and the server's
 * events are handled before the result is returned.
 */
import {joinCall, setHost} from '@chat_server/state/call';

import {getCurrentUserId} from '@/database/queries/system';
import {newCurrentCall} from '@/plugins/calls/current_call';
import {loadConfigAndCalls} from '@/plugins/calls/load';
import {getCallsState} from '@/plugins/calls/state';

import {connectedServer} from './connected_server';
import {eventually} from './eventually';

/** Puts alice and bob into the call of "channel". Alice is its host unless `hostId` names somebody else. */
export async function inCall({hostId = 'user'} = {}) {
  const signedIn = await connectedServer();
  const {server, serverUrl, database, handled} = signedIn;
  await loadConfigAndCalls(serverUrl, await getCurrentUserId(database));
  await eventually(() => expect(getCallsState(serverUrl).myUserId).toBe('user'));
  newCurrentCall(serverUrl, 'channel', 'user');
  // The session ids are "users" and "others", the user's id with an "s".
  const [mine, bobs] = ['user', 'other'].map((userId) =>
    joinCall(server.state, {channelId: 'channel', userId, sessionId: `${userId}s`}),
  );
  setHost(server.state, mine.call, hostId);
  await handled();
  return {...signedIn, call: mine.call, mine, bobs};
}
