/*
 * Drives whole call connections against a chat server whose state the tests can read, with the
 * device's microphones, playback and audio routes played by `testDevice`. `join` opens a
 * connection and resolves once it has sound, so what follows starts from a live call. The tests
 * then break the line, the microphone or the peer, and compare two views: `server.state`, which is
 * what others see, and the mocked callbacks, which are what the user is told. Connections and
 * timers leave their ending in `closers`, which run after each test.
 */
import '@chat_server/calls/media';
import type {ChatServer} from '@chat_server/server';
import {eventually} from '@test/eventually';
import {signedInServer} from '@test/signed_in_server';
import {type MediaStreamTrack, RtpHeader, RtpPacket} from 'werift';

import type {AudioDevice, CallStream} from '@/platform/calls';
import {testDevice} from '@/platform/testing';
import {getIntlShape} from '@/utils/intl';
import {delay} from '@/utils/promises';

import {type ConnectionOptions, newConnection} from './connection';
import {DataChannel} from './data_channel';
import {RTCPeer} from './peer';

const {state} = testDevice.calls;

const closers: Array<() => void> = [];

// `splice(0)` empties the list while handing it out, so a later test does not close the same
// things again.
afterEach(() => closers.splice(0).forEach((close) => close()));

async function join(serverUrl: string, options: Pick<ConnectionOptions, 'speaksAtOnce'> = {}) {
  const heard = {
    onClose: jest.fn(),
    onScreenShare: jest.fn(),
    onAudioRoute: jest.fn(),
    onQuality: jest.fn(),
    onMicrophone: jest.fn(),
    onNoMicrophone: jest.fn(),
    onUnmuteFailed: jest.fn(),
  };
  const connection = newConnection({
    serverUrl,
    channelId: 'channel',
    hasMicrophonePermission: true,
    intl: getIntlShape(),
    ...heard,
    ...options,
  });
  // Kept before `connect` is awaited, so that a joining that fails or hangs is ended too. Closing
  // a connection that has already ended does nothing.
  closers.push(connection.disconnect.bind(connection, undefined));
  return {connection, sessionId: await connection.connect(), ...heard};
}

/**
 * Sends a packet every 20 ms until the test ends. The timestamp grows by 960 for each, which is 48
 * ticks per millisecond, a clock of 48 kHz.
 */
function speak(track: MediaStreamTrack) {
  const header = new RtpHeader({sequenceNumber: 1, timestamp: 1, payloadType: 111, ssrc: 1});
  const timer = setInterval(() => {
    header.sequenceNumber += 1;
    header.timestamp += 960;
    track.writeRtp(new RtpPacket(header, Buffer.from('voice')));
  }, 20);
  closers.push(() => clearInterval(timer));
}

/**
 * One flag per session, in the order in which the server holds them, and an empty list when the
 * channel has no call.
 */
const unmuted = (server: ChatServer) =>
  Object.values(server.state.calls.get('channel')?.sessions ?? {}).map((session) => session.unmuted);

const voiceOf = (stream: CallStream) => stream.getTracks()[0] as unknown as MediaStreamTrack;

test('without a microphone one listens, and speaks once there is one', async () => {
  const {serverUrl, server} = await signedInServer();
  // A refusal counts for one opening. This one meets the opening that `connect` starts by itself,
  // the next one meets the first `unmute`, and the second `unmute` gets its microphone.
  testDevice.calls.refuseMicrophone(new Error('Not allowed'));
  const {connection, onNoMicrophone, onMicrophone} = await join(serverUrl, {speaksAtOnce: true});
  expect(onNoMicrophone).toHaveBeenCalledTimes(1);
  testDevice.calls.refuseMicrophone(new Error('Not allowed'));
  await connection.unmute();
  expect(onNoMicrophone).toHaveBeenCalledTimes(2);
  // A microphone that was refused has not changed its state, so `onMicrophone` stays silent and
  // the server still shows the user as muted.
  expect([unmuted(server), onMicrophone.mock.calls]).toEqual([[false], []]);

  await connection.unmute();
  await eventually(() => expect(unmuted(server)).toEqual([true]));
  expect(onMicrophone.mock.calls).toEqual([[true]]);
});

// Not the first test: the first call loads so much that the server's end of the sound can fail over the pause.
test('two join a call and hear each other', async () => {
  const {serverUrl, server} = await signedInServer();
  // The array is filled in order: the second side starts to join when the first has sound. The
  // comparison of the session ids relies on that order.
  const sides = [await join(serverUrl), await join(serverUrl)];
  const sessionIds = sides.map(({sessionId}) => sessionId);
  expect(Object.keys(server.state.calls.get('channel')?.sessions ?? {})).toEqual(sessionIds);

  await Promise.all(sides.map(({connection}) => connection.unmute()));
  state.microphones.forEach((stream) => speak(voiceOf(stream)));
  // Each new negotiation can bring the same track once more.
  const played = () => [...new Set(state.played.map(voiceOf))];
  await eventually(() => expect(played()).toHaveLength(2));
  const hears = jest.fn();
  // `side` is the position among the played voices, not in `sides`. Both positions must get a
  // packet, so the sound has to flow both ways.
  played().forEach((voice, side) => voice.onReceiveRtp.subscribe(({payload}) => hears(side, payload.toString())));
  await eventually(() => {
    expect(hears).toHaveBeenCalledWith(0, 'voice');
    expect(hears).toHaveBeenCalledWith(1, 'voice');
    expect(unmuted(server)).toEqual([true, true]);
  });
});

test('the user is told what the microphone does, also without a line to the server', async () => {
  const {serverUrl, server} = await signedInServer();
  const {connection, onMicrophone, onQuality} = await join(serverUrl);
  const isOpen = () => state.microphones[0].getTracks()[0].enabled;
  await connection.unmute();
  // Comes before the sockets are dropped, to keep the client from getting a new line. With one,
  // `rejoin` would report 4.5 and the rest would not be tested offline.
  server.drop(/websocket/);
  server.dropSockets();
  // A score of 1 comes from the socket's `close` handler, so from here on the client knows that
  // its line is gone.
  await eventually(() => expect(onQuality).toHaveBeenLastCalledWith(1));
  const seen = [isOpen()];
  connection.mute();
  seen.push(isOpen());
  await connection.unmute();
  seen.push(isOpen());
  expect([seen, onMicrophone.mock.calls]).toEqual([
    [true, false, true],
    [[true], [false], [true]],
  ]);
});

test('a server that is silent on the data channel has no lock that one would have to wait for', async () => {
  const {serverUrl, server} = await signedInServer();
  // Swallows whatever arrives on the data channel, so that no answer about a lock reaches the
  // client. `receive` is private, hence the cast.
  jest.spyOn(DataChannel.prototype as unknown as {receive: () => void}, 'receive').mockImplementation(() => {});
  const {connection, onUnmuteFailed} = await join(serverUrl);
  await connection.unmute();
  await eventually(() => expect(unmuted(server)).toEqual([true]));
  expect(onUnmuteFailed).not.toHaveBeenCalled();
});

test('a lost line shows as bad sound, and what is pressed meanwhile reaches the server afterwards', async () => {
  const {serverUrl, server} = await signedInServer();
  const {connection, onQuality} = await join(serverUrl);
  await connection.unmute();
  await eventually(() => expect(unmuted(server)).toEqual([true]));
  server.dropSockets();
  await eventually(() => expect(onQuality).toHaveBeenLastCalledWith(1));
  // Pressed after the loss was noticed. `rejoin` sends the current state of the microphone on the
  // new line, and that is how the server learns of it.
  connection.mute();
  await eventually(() => expect(unmuted(server)).toEqual([false]));
  // `rejoin` reports 4.5 before it sends the mute, so the score has recovered by the time the
  // server shows the user as muted.
  expect(onQuality).toHaveBeenLastCalledWith(4.5);
});

test('who mutes on a line that has died without a word shows as muted once there is a new one', async () => {
  const {serverUrl, server} = await signedInServer();
  const {connection} = await join(serverUrl);
  await connection.unmute();
  await eventually(() => expect(unmuted(server)).toEqual([true]));
  // The socket still looks open to the client, so the mute counts as sent although the server does
  // nothing with it.
  server.ignoreFrames();
  connection.mute();
  // Gives the mute time to arrive while it is still ignored. After the reset it might be heard on
  // the old line, and the test would prove nothing.
  await delay(50);
  server.reset();
  server.dropSockets();
  await eventually(() => expect(unmuted(server)).toEqual([false]));
});

test('a line that breaks while the sound is being set up, and loses what was sent on it, ends no joining', async () => {
  const {serverUrl, server} = await signedInServer();
  // Makes the server deaf from the moment it has let the user in, which is when the client starts
  // to send its description and candidates.
  server.state.listeners.add(({name}) => name.endsWith('user_joined') && server.ignoreFrames());
  // Not awaited, because joining cannot finish before the line is replaced below.
  const joining = join(serverUrl);
  // Ignored frames are still recorded. Once a candidate is the last of them, there are messages on
  // the old line that `tell` must repeat on the new one, as there is no sound yet.
  await eventually(() => expect(server.frames.at(-1)).toMatchObject({action: expect.stringMatching(/_ice$/)}));
  server.reset();
  server.dropSockets();
  expect((await joining).onClose).not.toHaveBeenCalled();
});

test('whoever cannot be heard is told so, and shown as muted', async () => {
  const {serverUrl} = await signedInServer();
  const {connection, onMicrophone, onUnmuteFailed} = await join(serverUrl);
  // Fails once, so the second `unmute` runs the real `addStream` and shows that a failure does not
  // block later attempts.
  jest.spyOn(RTCPeer.prototype, 'addStream').mockRejectedValueOnce(new Error('timed out waiting for lock'));
  await connection.unmute();
  expect([onUnmuteFailed.mock.calls.length, onMicrophone.mock.lastCall]).toEqual([1, [false]]);
  await connection.unmute();
  expect(onMicrophone).toHaveBeenLastCalledWith(true);
});

test('a headset that is unplugged while the server keeps its lock does not keep the next one from being heard', async () => {
  const {serverUrl} = await signedInServer();
  const {connection, onMicrophone, onUnmuteFailed} = await join(serverUrl);
  // A placeholder for the type checker. The promise below replaces it at once, since its executor
  // runs synchronously.
  let fail = (): void => {};
  const addition = new Promise<void>((_, reject) => {
    fail = () => reject(new Error('timed out waiting for lock'));
  });
  const addStream = jest.spyOn(RTCPeer.prototype, 'addStream').mockReturnValueOnce(addition);
  const unmuting = connection.unmute();
  // The headset must go while its addition is still pending, so the test waits until `addStream`
  // has been called.
  await eventually(() => expect(addStream).toHaveBeenCalled());
  state.microphones[0].getTracks()[0].onended?.(new Event('ended'));
  // The failure arrives after the microphone is gone. It concerns a headset that no longer
  // matters, so the user is not told of it.
  fail();
  await unmuting;
  await connection.unmute();
  expect([onUnmuteFailed.mock.calls, onMicrophone.mock.lastCall]).toEqual([[], [true]]);
});

test('the sound moves to a new headset, unless the user chose a device that is still there', async () => {
  const {serverUrl} = await signedInServer();
  const {connection, onAudioRoute} = await join(serverUrl);
  // Earpiece and speakerphone stay present throughout. The route is read right after the change,
  // so the choice has to be made synchronously.
  const plug = (...devices: AudioDevice[]) => {
    testDevice.calls.setDevices('Earpiece', 'Speakerphone', ...devices);
    return state.route.selectedAudioDevice;
  };
  await eventually(() => expect(onAudioRoute).toHaveBeenCalled());
  expect(plug('WiredHeadset')).toBe('WiredHeadset');
  // From here the choice is the user's: it holds when Bluetooth appears, lapses when the wired
  // headset goes, and without any headset the sound falls back to the earpiece.
  connection.setUserSelectedAudioRoute('WiredHeadset');
  expect(plug('WiredHeadset', 'Bluetooth')).toBe('WiredHeadset');
  expect(plug('Bluetooth')).toBe('Bluetooth');
  expect(plug()).toBe('Earpiece');
  expect(onAudioRoute).toHaveBeenLastCalledWith(state.route);
});
