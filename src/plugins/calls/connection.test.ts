import {eventually} from '@test/eventually';
import {signedInServer} from '@test/signed_in_server';
import {type MediaStreamTrack, RtpHeader, RtpPacket} from 'werift';

import {testDevice} from '@/platform/testing';
import {getIntlShape} from '@/utils/intl';

import {type ConnectionOptions, newConnection} from './connection';

const {state} = testDevice.calls;

const closers: Array<() => void> = [];

afterEach(() => closers.splice(0).forEach((close) => close()));

async function join(serverUrl: string, options: Partial<ConnectionOptions> = {}) {
  const heard = {onClose: jest.fn(), onScreenShare: jest.fn(), onAudioRoute: jest.fn(), onQuality: jest.fn()};
  const connection = await newConnection({
    serverUrl,
    channelId: 'channel',
    hasMicrophonePermission: true,
    intl: getIntlShape(),
    ...heard,
    ...options,
  });
  closers.push(connection.disconnect.bind(connection, undefined));
  return {connection, ...heard};
}

function speak(track: MediaStreamTrack) {
  const header = new RtpHeader({sequenceNumber: 1, timestamp: 1, payloadType: 111, ssrc: 1});
  const timer = setInterval(() => {
    header.sequenceNumber += 1;
    header.timestamp += 960;
    track.writeRtp(new RtpPacket(header, Buffer.from('voice')));
  }, 20);
  closers.push(() => clearInterval(timer));
}

test('two join a call and hear each other', async () => {
  const {serverUrl, server} = await signedInServer();
  const sides = [await join(serverUrl), await join(serverUrl)];
  const sessionIds = await Promise.all(sides.map(({connection}) => connection.waitForPeerConnection()));
  const call = server.state.calls.get('channel');
  expect(Object.keys(call?.sessions ?? {})).toEqual(sessionIds);

  await Promise.all(sides.map(({connection}) => connection.unmute()));
  state.microphones.forEach((stream) => speak(stream.getTracks()[0] as never));
  const hears = jest.fn();
  await eventually(() => expect(state.played).toHaveLength(2));
  state.played.forEach((stream, side) => {
    const track = stream.getTracks()[0] as unknown as MediaStreamTrack;
    track.onReceiveRtp.subscribe(({payload}) => hears(side, payload.toString()));
  });
  setTimeout(() => console.log(testDevice.logs.lines().join('\n'), JSON.stringify(server.frames)), 1000);
  await eventually(
    () => {
      expect(hears).toHaveBeenCalledWith(0, 'voice');
      expect(hears).toHaveBeenCalledWith(1, 'voice');
      expect(Object.values(call?.sessions ?? {}).map(({unmuted}) => unmuted)).toEqual([true, true]);
    },
    {times: 100},
  );
});
