import '@chat_server/calls/media';
import {joinCall, leaveCall, setVoiceOn, shareScreen} from '@chat_server/state/call';
import {callApp} from '@test/browser/app';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {WebsocketEvents} from '@/constants/websocket';

import {startServer, topButton, visit, write} from './kit';

// Records what the page opens, since only a real browser can tell whether it works.
const WATCH_MEDIA = `
  const capture = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
  const Connection = RTCPeerConnection;
  var microphones = [], connections = [];
  navigator.mediaDevices.getUserMedia = (wanted) => capture(wanted).then((stream) => {
    microphones.push(...stream.getTracks());
    return stream;
  });
  RTCPeerConnection = function (config) {
    const connection = new Connection(config);
    connections.push(connection);
    return connection;
  };`;

const LIVE_MICROPHONES = "microphones.filter(({readyState}) => readyState === 'live').length";

const UNPLUG_HEADSET = `{
  const voice = microphones.at(-1);
  voice.stop();
  voice.dispatchEvent(new Event('ended'));
}`;

const HEARD_ENERGY = `(async () => {
  const reports = await Promise.all(connections.map((connection) => connection.getStats()));
  return reports
    .flatMap((report) => [...report.values()])
    .filter(({type, kind}) => type === 'inbound-rtp' && kind === 'audio')
    .reduce((sum, {totalAudioEnergy}) => sum + totalAudioEnergy, 0);
})()`;

const SEEN_PICTURES = `(async () => {
  const report = await connections[0].getStats();
  return [...report.values()].reduce((sum, {framesDecoded = 0}) => sum + framesDecoded, 0);
})()`;

const onEach = <Answer>(pages: Page[], script: string) =>
  Promise.all(pages.map((page) => page.evaluate<Answer>(script)));

test('two people hear each other wherever they go in the app, and their microphones close behind them', async () => {
  const server = await startServer();
  const {id} = server.addConversation('alice', 'bob');
  const pages = [await visit(server, {as: 'alice'}), await visit(server, {as: 'bob'})];
  await onEach(pages, WATCH_MEDIA);
  const speakers = new Set<unknown>();
  server.state.listeners.add(({name, data}) => {
    if (name === WebsocketEvents.CALLS_USER_VOICE_ON && 'user_id' in data) {
      speakers.add(data.user_id);
    }
  });
  const hearMore = async () => {
    const before = await onEach<number>(pages, HEARD_ENERGY);
    await eventually(async () => {
      const now = await onEach<number>(pages, HEARD_ENERGY);
      now.forEach((energy, side) => expect(energy).toBeGreaterThan(before[side]));
    });
  };
  const sessions = () => Object.values(server.state.calls.get(id)?.sessions ?? {});

  await Promise.all(pages.map((page) => callApp(page, 'openChannel', id)));
  await write(pages[0], '/call start');
  await eventually(() => expect(sessions()).toHaveLength(1));
  await write(pages[1], '/call join');
  await hearMore();

  await Promise.all(pages.map((page) => callApp(page, 'openChannel', 'channel')));
  await hearMore();
  await eventually(() => expect(speakers).toEqual(new Set(['other', 'user'])));

  for (const page of pages) {
    await page.evaluate(UNPLUG_HEADSET);
    await topButton(page, 'OK').click();
    await topButton(page, 'Unmute').click();
  }
  await hearMore();

  server.dropSockets();
  await eventually(() => expect(JSON.stringify(server.frames)).toContain('_reconnect'));
  await hearMore();
  expect(sessions()).toHaveLength(2);

  await callApp(pages[0], 'openChannel', id);
  await write(pages[0], '/call leave');
  await eventually(() => expect(sessions()).toHaveLength(1));
  expect(await onEach(pages, LIVE_MICROPHONES)).toEqual([0, 1]);
  await callApp(pages[1], 'openChannel', id);
  await write(pages[1], '/call leave');
  await eventually(() => expect(server.state.calls.size).toBe(0));
  expect(await onEach(pages, LIVE_MICROPHONES)).toEqual([0, 0]);
});

test('a colleague whom the practice server plays can be heard, and shows a screen', async () => {
  const server = await startServer();
  const page = await visit(server, {as: 'alice'});
  await page.evaluate(WATCH_MEDIA);
  await callApp(page, 'openChannel', 'channel');
  await write(page, '/call start');
  await eventually(() => expect(server.state.calls.size).toBe(1));
  const seat = joinCall(server.state, {channelId: 'channel', userId: 'other', sessionId: 'played'});
  setVoiceOn(server.state, seat, true);
  shareScreen(server.state, seat, true);
  await eventually(async () => {
    expect(await page.evaluate<number>(HEARD_ENERGY)).toBeGreaterThan(0);
    expect(await page.evaluate<number>(SEEN_PICTURES)).toBeGreaterThan(0);
  });
  leaveCall(server.state, seat);
});
