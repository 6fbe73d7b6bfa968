import '@chat_server/calls/media';
import {joinCall, leaveCall} from '@chat_server/state/call';
import {answerAlert} from '@test/alerts';
import {connectedServer} from '@test/connected_server';
import {eventually} from '@test/eventually';
import {renderInApp} from '@test/render';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {getPostById} from '@/database/queries/post';
import {testDevice} from '@/platform/testing';
import {getIntlShape} from '@/utils/intl';

import {leaveCall as leaveCurrentCall} from '../in_call';
import {stopRinging} from '../incoming_calls';
import {leaveAndJoinWithAlert} from '../join';
import {loadConfigAndCalls} from '../load';
import {CallsCustomMessage} from '../post_views';
import {getCallsState, getCurrentCall, getIncomingCalls} from '../state';
import {CallsAbovePages} from './calls_above_pages';
import {CurrentCallBar} from './current_call_bar';
import {JoinCallBanner} from './join_call_banner';

test('a microphone that is permitted during the call opens, and is heard behind other apps too', async () => {
  const signedIn = await connectedServer();
  const {serverUrl} = signedIn;
  const {state} = testDevice.calls;
  await loadConfigAndCalls(serverUrl, 'user');
  await eventually(() => expect(getCallsState(serverUrl).myUserId).toBe('user'));
  testDevice.permissions.set('recordAudio', 'blocked');
  await leaveAndJoinWithAlert(serverUrl, {channelId: 'channel', intl: getIntlShape()});
  renderInApp(<CurrentCallBar />, signedIn);
  expect(await screen.findByLabelText('Unmute')).toBeDisabled();
  await screen.findByText(/to grant Tavrinelle access to your microphone/);

  testDevice.permissions.set('recordAudio', 'granted');
  await waitFor(() => expect(screen.getByLabelText('Unmute')).toBeEnabled());
  await waitFor(() => expect([state.microphones.length, state.keepsMicrophone]).toEqual([1, true]));
  act(() => leaveCurrentCall());
});

test('bar and message invite to a call until it is full, and the message tells of its end', async () => {
  const {server, ...signedIn} = await connectedServer();
  const {serverUrl, database, handled} = signedIn;
  server.state.callsConfig.MaxCallParticipants = 2;
  await loadConfigAndCalls(serverUrl, 'user');
  await eventually(() => expect(getCallsState(serverUrl).myUserId).toBe('user'));
  const seats = [joinCall(server.state, {channelId: 'channel', userId: 'other', sessionId: 'phone'})];
  await handled();
  const post = await getPostById(database, seats[0].call.post_id);
  renderInApp(
    <>
      <JoinCallBanner channelId='channel' />
      {post && <CallsCustomMessage post={post} />}
    </>,
    signedIn,
  );
  await screen.findByText('Join call');
  await screen.findByText('Call started');

  seats.push(joinCall(server.state, {channelId: 'channel', userId: 'other', sessionId: 'tablet'}));
  await screen.findByText('Participant limit reached');
  for (const name of ['Join call', 'Join']) {
    fireEvent.press(screen.getByText(name));
    expect(await answerAlert('Okay')).toMatchObject({title: 'This call is at capacity'});
  }
  expect(getCurrentCall()).toBeNull();

  seats.forEach((seat) => leaveCall(server.state, seat));
  await screen.findByText('Call ended');
  expect(screen.queryByText('Join call')).toBeNull();
});

test('of many calls the newest three have a bar and ring in turn, and another follows when one is turned down', async () => {
  const {server, ...signedIn} = await connectedServer();
  await loadConfigAndCalls(signedIn.serverUrl, 'user');
  await eventually(() => expect(getCallsState(signedIn.serverUrl).myUserId).toBe('user'));
  const bars: string[] = [];
  for (const username of ['ann', 'ben', 'cai', 'dan']) {
    const {id: userId} = server.addUser({username});
    const {id: channelId} = server.addConversation('alice', username);
    bars.push(`calls.notification.${channelId}`);
    await signedIn.handled();
    joinCall(server.state, {channelId, userId, sessionId: username});
    await signedIn.handled();
  }
  renderInApp(<CallsAbovePages>{null}</CallsAbovePages>, signedIn);
  const shown = () => screen.queryAllByTestId(/^calls\.notification\.[^.]+$/).map(({props}) => props.testID);
  await waitFor(() => expect(shown()).toEqual(bars.slice(1)));
  const ringing = () => getIncomingCalls().currentRingingCallId;
  await waitFor(() => expect(ringing()).toBeDefined());
  const first = ringing();
  act(stopRinging);
  await waitFor(() => expect([first, undefined]).not.toContain(ringing()));

  fireEvent.press(screen.getByTestId(`${bars[2]}.dismiss`));
  await waitFor(() => expect(shown()).toEqual([bars[0], bars[1], bars[3]]));
});
